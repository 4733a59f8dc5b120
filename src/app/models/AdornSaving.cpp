#include "app/models/AdornSaving.h"

#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/net/NetEngine.h"
#include "app/texts/FurnitureTexts.h"
#include "rules/Ids.h"
#include "shop.pb.h"

namespace {

template <class Message>
void setPlace(Message& message, const AdornRecord& record) {
    message.set_m(record.m);
    message.set_n(record.n);
    message.set_direction(record.direction);
    message.set_state(record.state);
}

wire::CSetAdorns placesOf(const std::vector<AdornRecord>& placements) {
    wire::CSetAdorns request;
    for (const AdornRecord& record : placements) {
        auto& place = *request.add_cell_adorn_datas();
        place.set_id(record.id);
        place.set_config_id(record.config_id);
        place.set_level(record.level);
        setPlace(place, record);
    }
    return request;
}

// Returns the request that buys the cart. It has a line for each unit: first those for the warehouse, then those that
// stand on the map.
wire::CShopping purchaseOf(const std::map<int, std::vector<AdornRecord>>& purchases) {
    wire::CShopping request;
    const auto addLine = [&](int index) -> wire::ShopBuyItem& {
        auto& line = *request.add_buy_items();
        line.set_shop_id(Adorn_Type);
        line.set_index(index);
        line.set_buy_num(1);
        return line;
    };
    std::map<int, int> slots;  // by config id
    for (const auto& [goods, number] : FurnitureData->getSortShopCarData()) {
        const int config_id = goods.furniture->furniture_id;
        slots[config_id] = goods.index;
        for (int unplaced = CTAdornData->getUnplacedNums(config_id); unplaced > 0; --unplaced) addLine(goods.index);
    }
    for (const auto& [furniture_type, records] : purchases) {
        for (const AdornRecord& record : records) setPlace(addLine(slots[record.config_id]), record);
    }
    return request;
}

}  // namespace

AdornSavingModule::AdornSavingModule() {
    events.on(QvEvent::editingDropped, [this] { mapIsBehind = isUnderWay(); });
}

void AdornSavingModule::send(const CTAdornDataModule::Changes& changes) {
    Seed_Msg_Data = placesOf(changes.placements);
    wire::CShopping request = purchaseOf(changes.purchases);
    if (request.buy_items().empty()) return place();
    *request.mutable_cell_adorn_datas() = Seed_Msg_Data.cell_adorn_datas();
    stage = Stage::buying;
    NetEngine->sendMessage(request);
}

void AdornSavingModule::purchaseAnswered(bool granted) {
    if (!granted) return end(false);
    // The new pieces are paid for, and the player's own ones have made room for them. So whatever the server answers to
    // CSetAdorns, no later save buys the new pieces again, and a player who gives up finds the room as the server knows
    // it.
    const auto& places = Seed_Msg_Data.cell_adorn_datas();
    if (!places.empty()) CTAdornData->initAdornData(places);
    FurnitureData->clearShopCarData();
    CTAdornData->Local_Add_Adorn.clear();
    place();
}

void AdornSavingModule::place() {
    if (Seed_Msg_Data.cell_adorn_datas().empty()) return end(true);
    stage = Stage::placing;
    NetEngine->sendMessage(Seed_Msg_Data);
}

void AdornSavingModule::placementAnswered(bool granted) {
    CTAdornData->Local_New_Adorn.clear();  // all that was bought has come before this reply
    end(granted);
}

void AdornSavingModule::end(bool saved) {
    stage = Stage::none;
    if (saved) {
        CTAdornData->CleanLocalData();
        QvEventCenter->DispichEvent(QvEvent::ShowMessage, Language->adorn.save_succeed);
    }
    if (std::exchange(mapIsBehind, false)) return CTAdornData->CancelPreviewData();
    if (saved) CTAdornData->letRoomGrow();
}
