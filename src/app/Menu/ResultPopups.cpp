#include "app/Menu/ResultPopups.h"

#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

MenuLevelLayer::MenuLevelLayer(const DishPreview& preview) {
    loadCentered("MenuUI/Node_menulvl");
    closesOn("Button_sure", atOnce);
    uimap.text("Text_level1_M").setText(formatText("lv.%d", preview.before.level));
    uimap.text("Text_level2_M").setText(formatText("lv.%d", preview.after.level));
    constexpr const char* names[] = {"color", "smell", "taste", "num", "shape"};
    for (std::size_t i = 0; i < std::size(names); ++i) {
        uimap.text(formatText("Text_%s1_M", names[i]))
            .setText(std::to_string(preview.dish.attributes[i] - preview.bonus()));
        uimap.text(formatText("Text_%s2_M", names[i])).setText(formatText("+%d", preview.bonus()));
    }
}

NewRecordLayer::NewRecordLayer(int menu_id, chapters::Offer before, chapters::Offer now) {
    loadCentered("MenuUI/Node_advicePrice");
    closesOn("Button_OK", atOnce);
    for (const char* dish : {"Image_food1", "Image_food2"}) uimap.image(dish).load(IconPath->getMenuIcon(menu_id));
    uimap.image("Image_foodscore1").load(before.grade > 0 ? IconPath->getMenuSetScoreImage(before.grade) : "");
    uimap.image("Image_foodscore2").load(IconPath->getMenuSetScoreImage(now.grade));
    uimap.text("Text_recommend_M").setText(QVutil->getNumString(before.price));
    uimap.text("Text_smell2_M").setText("+" + QVutil->getNumString(now.price - before.price));
    uimap["Text_smell2_M"].setVisible(now.price > before.price);
}

MenuLvHelpLayer::MenuLvHelpLayer() {
    loadCentered("HelpUI/Node_menulvhelp");
    closesOn(tapAnywhere, atOnce);
}
