#include "app/Bag/BagSaleLayer.h"

#include "app/Bag/BagData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/events/ItemEvents.h"
#include "app/public/Replies.h"
#include "app/public/items/CellHelper.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {
constexpr double Each_Time = 0.5;
}

BagSaleLayer::BagSaleLayer(wire::SaleBagItem item) : item_data(std::move(item)) {
    loadCentered("BagUIall/BagUIView_sale");
    if (const auto kind = get_Reward_Type_by_Item_Type(item_data.item_type())) {
        CellHelper::setCell(CellHelper::initWithNode(uimap["ProjectNode_itemIcon"]), *kind, item_data.item_id(),
                            item_data.number());
    }
    const PropRow* prop =
        item_data.item_type() == Item_Type::ITEM ? ConfigData->st_prop.find(item_data.item_id()) : nullptr;
    uimap.text("Text_equipmentName_N").setText(prop ? prop->name : "");
    price = prop ? prop->sale_price : 0;
    updateSaleNum(1);

    stepWhileHeld("Button_plus", 1);
    stepWhileHeld("Button_minus", -1);
    eachFrame([this](double dt) { repeat(dt); });
    onTap(uimap["Button_all"], [this] { updateSaleNum(item_data.number()); });
    onTapOnce(uimap["Button_sale"], [this] { sell(); });
    closesOn("Button_X", atOnce);
    onSuccess<wire::SSaleItem>(*this, [this] {
        QvEventCenter->DispichEvent(QvEvent::saleItem);
        dismiss();
    });
}

void BagSaleLayer::stepWhileHeld(std::string_view button, int step) {
    uimap.widget(button).onTouch([this, step](const TouchEvent& event) {
        if (event.name != TouchEvent::began) return;
        sinceStep = 0;
        updateSaleNum(select_num + step);
    });
}

void BagSaleLayer::repeat(double dt) {
    const int step = uimap.widget("Button_plus").isHeld() ? 1 : uimap.widget("Button_minus").isHeld() ? -1 : 0;
    if (!step || (sinceStep += dt) <= Each_Time) return;
    sinceStep = 0;
    updateSaleNum(select_num + step);
}

void BagSaleLayer::updateSaleNum(int number) {
    select_num = std::max(1, std::min(number, item_data.number()));
    uimap.text("Text_saleNumber_N").setText(std::to_string(select_num));
    uimap.text("Text_salePriceNumber_N").setText(std::to_string(select_num * price));
}

void BagSaleLayer::sell() {
    wire::CSaleItem request;
    *request.mutable_item() = item_data;
    request.mutable_item()->set_number(select_num);
    NetEngine->sendMessage(request);
}
