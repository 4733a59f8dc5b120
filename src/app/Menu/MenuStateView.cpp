#include "app/Menu/MenuStateView.h"

#include <algorithm>
#include <array>
#include <set>
#include <string>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/public/TipNodeHelper.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr const char* attributeTexts[] = {"Text_color_M", "Text_smell_M", "Text_taste_M", "Text_num_M", "Text_shape_M"};
constexpr const char* tasteRows[] = {"Image_sour", "Image_sweet", "Image_spicy", "Image_saulty", "Image_fresh"};
constexpr double starPlaces[highestTaste] = {80, 94, 112, 128, 144, 160, 177, 192, 208, 224};
constexpr double amountOnCard = 33;  // its cells are drawn small

}  // namespace

MenuStateView::MenuStateView(Node& leida) : map(Ref<Node>(&leida)) { clean(); }

void MenuStateView::clean() {
    for (const char* name : attributeTexts) {
        map.text(name).setText("0");
        map[name].child("Text_lvlscore")->setVisible(false);
    }
    for (const char* name : tasteRows) map[name].child("Image_2")->setVisible(false);
}

void MenuStateView::initFoodMenuInfoView(int menu_id, int gird_id) {
    clean();
    const FoodData* dish = MenuData->findFood(menu_id, gird_id);
    if (dish) show(dish->attributes, dish->tastes, MenuData->getMenuLevelScore(menu_id));
}

void MenuStateView::show(const recipes::Attributes& attributes, const Tastes& tastes, int bonus) {
    for (std::size_t i = 0; i < attributes.size(); ++i) {
        Label& number = map.text(attributeTexts[i]);
        number.setText(std::to_string(attributes[i] - bonus));
        auto& share = dynamic_cast<Label&>(*number.child("Text_lvlscore"));
        share.setVisible(bonus > 0);
        share.setText("+" + std::to_string(bonus));
    }
    for (std::size_t i = 0; i < tastes.size(); ++i) {
        const int taste = std::min(tastes[i], highestTaste);
        Node& star = *map[tasteRows[i]].child("Image_2");
        star.setVisible(taste > 0);
        if (taste > 0) star.setPosition(starPlaces[taste - 1], star.position().y);
    }
}

void MaterialCells::show(std::span<const recipes::Amount> materials) const {
    const bool onCard = place == Place::card;
    std::size_t used[2] = {0, 0};
    std::set<int> seen;
    for (const auto& [id, number] : materials) {
        const MaterialRow* row = ConfigData->st_menu_material.find(id);
        if (!row || (onCard && !seen.insert(id).second)) continue;
        const int kind = row->type == MenuDataModule::RELISH;
        if (used[kind] == cells[kind].size()) continue;
        const LayoutMap& cell = cells[kind][used[kind]++];
        cell.image("Image_quality")
            .load(onCard ? IconPath->getMenuQualityImage(row->quality) : IconPath->getPropQuality(row->quality));
        cell.image("Image_material").load(IconPath->getPropIcon(row->icon_id));
        cell.text("Text_num_M").setText("X" + std::to_string(number));
        if (onCard)
            cell.text("Text_num_M").change([](TextStyle& style) { style.size = amountOnCard, style.outline = 4; });
        TipNodeHelper->registItemTip(cell.widget("Image_quality"),
                                     {RW_MATERIALS, id, MenuData->getMaterialUseLimitTime(id)});
    }
    for (const int kind : {0, 1}) {
        for (std::size_t i = 0; i < cells[kind].size(); ++i) cells[kind][i].root->setVisible(i < used[kind]);
    }
}
