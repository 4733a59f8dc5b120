#include "app/Furniture/ItemNuberLayer.h"

#include <algorithm>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/ShopEvents.h"
#include "engine/ui/Text.h"

namespace {
constexpr double belowMiddle = 20;  // between the shop's tabs and its totals
}

ItemNuberLayer::ItemNuberLayer(int config_id)
    : CountDialog(clear, 1, FurnitureData->getShopCarNumber(config_id), false), config_id(config_id) {
    closesOn(atOnce);
    // The shop stays bright behind this window, which therefore doesn't grow over the shop's tabs and totals.
    engine::Node& stage = *uimap.root->parent();
    stage.setScale(1);
    stage.setPosition(stage.position() - engine::Vec2{0, belowMiddle});
    for (const char* ofASale : {"Image_title_sell", "Text_money", "Image_pricestyle", "Text_money_num"})
        uimap[ofASale].setVisible(false);
    for (const char* ofTheCart : {"Image_title_cart", "Node_inCart"}) uimap[ofTheCart].setVisible(true);
    if (const auto* furniture = ConfigData->st_res_furniture.find(config_id))
        showPiece(*furniture, std::max(furniture->start_level, 1));
    showCount();
}

void ItemNuberLayer::showCount() {
    CountDialog::showCount();
    uimap.text("Text_left").setText(std::to_string(std::max(0, FurnitureData->getShopCarNumber(config_id) - count)));
}

void ItemNuberLayer::confirm() {
    const int unplaced = std::min(count, CTAdornData->getUnplacedNums(config_id));
    FurnitureData->removeShopCarData(config_id, unplaced);
    CTAdornData->removeShopAdorn(config_id, count - unplaced);
    QvEventCenter->DispichEvent(QvEvent::UpdataThemeUIView);
    QvEventCenter->DispichEvent(QvEvent::updateTipContent);
    dismiss();
}
