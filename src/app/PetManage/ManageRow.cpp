#include "app/PetManage/ManageRow.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/ScreenLayer.h"
#include "app/texts/StaffTexts.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Decorations.h"

void ManageRow::setBgVisible(bool shown) const { map()["Image_bg"].setOpacity(shown ? 255 : 0); }

void ManageRow::setChosen(bool chosen) const { map()["Image_choosebg"].setVisible(chosen); }

void ManageRow::setCheckBoxTouch(const std::function<void()>& tapped) const {
    engine::Widget& background = map().widget("Image_bg");
    if (tapped) onTap(background, tapped);
    background.setTouchEnabled(static_cast<bool>(tapped));
}

void ManageRow::setState(State state, int page) const {
    const LayoutMap row = map();
    row["Image_jiesuo"].setVisible(state == locked);
    row["Button_Add"].setVisible(state == vacant);
    row["Node_center"].setVisible(state == filled);
    row["Node_right1"].setVisible(state == filled && page == 1);
    row["Node_right2"].setVisible(state == filled && page != 1);
}

void ManageRow::showOpeningLevel(int RestaurantLevelRow::* places, int place) const {
    const int opening = decorations::levelOpeningSlot(ConfigData->st_res_lv, places, place);
    if (opening == 0) return;
    const LayoutMap row = map();
    const bool hasWords = edition().locksNameRestaurant;
    row.text("Text_level").setText(hasWords ? std::to_string(opening) : Language->petManage.opens_at_level(opening));
    for (const char* word : {"Text_jiesuo1", "Text_jiesuo3"}) row[word].setVisible(hasWords);
}
