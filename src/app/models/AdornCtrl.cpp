#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ShopData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/ShopEvents.h"
#include "app/models/AdornSaving.h"
#include "app/models/MessageHandlers.h"
#include "app/public/QvSound.h"
#include "engine/audio/Audio.h"
#include "rules/Ids.h"
#include "shop.pb.h"

namespace {

void onGoods(const wire::SGetShopData& msg) {
    ShopData->addShopData(msg.shop_id(), msg.shop_datas());
    if (msg.shop_id() == Adorn_Type) QvEventCenter->DispichEvent(QvEvent::updateGouMaiScrollView);
    QvEventCenter->DispichEvent(QvEvent::UpdateDayDataSetTime, msg.shop_id());
}

void onRefresh(const wire::SRefreshShop& msg) {
    const auto* request = NetEngine->answeredRequest<wire::CRefreshShop>();
    const int shop_id = msg.shop_id() || !request ? msg.shop_id() : request->shop_id();
    ShopData->refreshShopData(shop_id, msg.shop_data());
    QvEventCenter->DispichEvent(QvEvent::UpdateDayDataSetTime, shop_id);
}

// Handles the answer to a purchase. All shops answer with this one message.
void onPurchase(const wire::SShopping& msg) {
    const bool granted = msg.ret() == wire::SUCCESS;
    if (granted) ShopData->changeShopData(msg.buy_items());
    const auto* request = NetEngine->answeredRequest<wire::CShopping>();
    const bool ofAnotherShop =
        request && !request->buy_items().empty() && request->buy_items(0).shop_id() != Adorn_Type;
    if (AdornSaving->isBuying() && !ofAnotherShop) {
        AdornSaving->purchaseAnswered(granted);
        QvSound->SaveSound_Key |= granted;
    }
    if (!granted) return ErrMessage->show(msg.ret());
    for (const auto& event : {QvEvent::shopBuySuccess, QvEvent::petShopBuySuccessUpdate, QvEvent::UpdataDressUpLayer,
                              QvEvent::petSkinBuySuccess, QvEvent::marketBuySuccess})
        QvEventCenter->DispichEvent(event);
}

void onPlacement(const wire::SSetAdorns& msg) {
    const bool granted = msg.ret() == wire::SUCCESS;
    if (granted) CTAdornData->initAdornData(msg.cell_adorn_datas());
    AdornSaving->placementAnswered(granted);
    if (!granted) return ErrMessage->show(msg.ret());
    QvSound->SaveSound_Key = true;
    QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);
}

// Removes the decorations that were sold. The gold comes in a message of its own.
void onSale(const wire::SSaleAdorn&) {
    if (const auto* sale = NetEngine->answeredRequest<wire::CSaleAdorn>())
        CTAdornData->sellAdornData({sale->ids().begin(), sale->ids().end()});
    QvEventCenter->DispichEvent(QvEvent::saleAdorn);
    QvEventCenter->DispichEvent(QvEvent::updateTipContent);
}

void onLevelUp(const wire::SAdornLevelUp& msg) {
    CTAdornData->ChangeAdornData(msg.adorn_data());
    CTAdornData->UpdataAdornLevel(msg.adorn_data());
    QvEventCenter->DispichEvent(QvEvent::updateUpgradeUI);
    QvEventCenter->DispichEvent(QvEvent::updateTipContent);
    QvEventCenter->DispichEvent(QvEvent::UpdataThemeUIView);
    engine::audio.playEffect(QvSound->sounds.sound_baseup);
}

// Handles the messages about decorations: stored, bought, placed, sold and upgraded ones. The other shops' purchases
// are handled here too, since all shops use one message.
struct AdornCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<AdornCtrl>);

}  // namespace

void AdornCtrl::init() {
    on<wire::SGetAllAdorn>([](const auto& msg) { CTAdornData->initBagAdornData(msg.adorn_datas()); });
    on<wire::SNewAdorn>([](const auto& msg) { CTAdornData->initAdornData(msg.adorn_datas()); });
    on<wire::SGetShopData>(onGoods);
    onSuccess<wire::SRefreshShop>(onRefresh);
    on<wire::SShopping>(onPurchase);
    on<wire::SSetAdorns>(onPlacement);
    onSuccess<wire::SSaleAdorn>(onSale);
    onSuccess<wire::SAdornLevelUp>(onLevelUp);
}
