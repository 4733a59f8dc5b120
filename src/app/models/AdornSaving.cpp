#include "app/models/AdornSaving.h"

#include <utility>

#include "adorn.pb.h"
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

google::protobuf::RepeatedPtrField<wire::AdornData> placesOf(const std::vector<AdornRecord>& records) {
    google::protobuf::RepeatedPtrField<wire::AdornData> places;
    for (const AdornRecord& record : records) {
        auto& place = *places.Add();
        place.set_id(record.id);
        place.set_config_id(record.config_id);
        place.set_level(record.level);
        setPlace(place, record);
    }
    return places;
}

// A line for each unit: first those for the warehouse, then those that stand on the map.
wire::CShopping purchaseOf(const CTAdornDataModule::Changes& changes) {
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
        for (int unit = CTAdornData->getShopAdornNums(config_id); unit < number; ++unit) addLine(goods.index);
    }
    for (const auto& [furniture_type, records] : changes.purchases) {
        for (const AdornRecord& record : records) setPlace(addLine(slots[record.config_id]), record);
    }
    if (!request.buy_items().empty()) *request.mutable_cell_adorn_datas() = placesOf(changes.placements);
    return request;
}

}  // namespace

AdornSavingModule::AdornSavingModule() {
    events.on(QvEvent::editingDropped, [this] { mapIsBehind = isUnderWay(); });
}

void AdornSavingModule::send(const CTAdornDataModule::Changes& changes) {
    Seed_Msg_Data = changes.placements;
    const wire::CShopping request = purchaseOf(changes);
    if (request.buy_items().empty()) return place();
    stage = Stage::buying;
    NetEngine->sendMessage(request);
}

void AdornSavingModule::purchaseAnswered(bool granted) {
    if (!granted) return end(false);
    // Paid for, and the own pieces have made room for them: whatever the answer to the places, no later save buys them
    // again, and who gives up finds the room as the server knows it.
    if (!Seed_Msg_Data.empty()) CTAdornData->initAdornData(placesOf(Seed_Msg_Data));
    FurnitureData->clearShopCarData();
    CTAdornData->Local_Add_Adorn.clear();
    place();
}

void AdornSavingModule::place() {
    if (Seed_Msg_Data.empty()) return end(true);
    wire::CSetAdorns request;
    *request.mutable_cell_adorn_datas() = placesOf(Seed_Msg_Data);
    stage = Stage::placing;
    NetEngine->sendMessage(request);
}

void AdornSavingModule::placementAnswered(bool granted) {
    CTAdornData->Local_New_Adorn.clear();  // all that was bought has come before this reply
    end(granted);
}

void AdornSavingModule::end(bool saved) {
    stage = Stage::none;
    Seed_Msg_Data.clear();
    if (saved) {
        CTAdornData->CleanLocalData();
        QvEventCenter->DispichEvent(QvEvent::ShowMessage, Language->adorn.save_succeed);
    }
    if (std::exchange(mapIsBehind, false)) return CTAdornData->CancelPreviewData();
    if (saved) CTAdornData->letRoomGrow();
}
