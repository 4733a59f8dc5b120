#include "app/Present/WareHouseLayer.h"

#include <memory>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PropData.h"
#include "app/Present/GiftRewardLayer.h"
#include "app/Present/OpenGiftLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/ItemEvents.h"
#include "app/public/boards/Showcase.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "engine/ui/Widget.h"
#include "reward.pb.h"
#include "rules/formulas/Shops.h"

using namespace engine;

namespace {

constexpr Size cellSize{108, 120};
constexpr int warehousePage = 36, keeper = 6015;

void showGift(const LayoutMap& cell, const Reward& gift) {
    CellHelper::setCell(cell, gift.reward_type, gift.item_id, gift.number, true);
    CellHelper::showCount(cell, std::to_string(gift.number));
    Widget& frame = cell.widget("Image_quality");
    frame.setTouchEnabled(true);
    const auto tipShown = std::make_shared<bool>(false);
    const auto showTip = [&frame, gift, tipShown](int) {
        if (std::exchange(*tipShown, true)) return;
        TipNodeHelper->createCell(frame, {.tipType = gift.reward_type, .item_id = gift.item_id, .nums = gift.number});
    };
    // Always clears the tip: it may belong to another gift, which was in this place when the finger came down.
    const auto clearTip = [tipShown](const TouchEvent& event, bool) {
        if (event.name == TouchEvent::moved) return;
        *tipShown = false;
        TipNodeHelper->clearCell();
    };
    QVutil->onTouchLongPressAdd(frame, {.longPressCallback = showTip,
                                        .callback = [gift] { ScreenLayer::open<OpenGiftLayer>(gift); },
                                        .eventback = clearTip});
}

}  // namespace

WareHouseLayer::WareHouseLayer() : uimap(QVutil->createSceneNode("PresentUI/Node_warehouse")) {
    addChild(uimap.root);
    showcase::placeBoard(uimap);
    showcase::showHost(uimap, keeper);
    SDKCenter->reportPage(warehousePage);
    listenTo(*this, QvEvent::updateWareHouse, [this] { updateWareHouseContent(); });
    listenTo(*this, QvEvent::usePropGetRewardData,
             [](const wire::SUseProp& use) { ScreenLayer::open<GiftRewardLayer>(rewardsOf(use.reward_datas())); });
    whenLeft([] { TipNodeHelper->clearCell(); });
    updateWareHouseContent();
}

// This is called for every change of an item, even for the gold that each guest pays. The list is filled again only if
// the gifts have changed, so that a finger held on a gift isn't disturbed.
void WareHouseLayer::updateWareHouseContent() {
    std::vector<Reward> owned;
    for (const PropRow& prop : ConfigData->st_prop) {
        const auto count = PropData->getPropNums(prop.config_id);
        if (shops::isOpenable(prop) && count > 0) owned.push_back({RW_PROP, prop.config_id, count});
    }
    if (owned == gifts) return;
    gifts = std::move(owned);
    uimap["Text_empty"].setVisible(gifts.empty());
    fillList(uimap["ScrollView_libao"], "PresentUI/Node_payItem", gifts, showGift,
             {.cell = cellSize, .gap = 8, .margin = 14});
}
