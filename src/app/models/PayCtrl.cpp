#include <cstdlib>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/ActivityEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/ShopEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ShopTexts.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

namespace {

constexpr int purchaseReport = 140;

void store(const wire::PayData& record) {
    DyPay->addPayData({record.product_id(), record.times(), record.month_card_day(), record.is_got()});
}

void announceFirstPay(bool claimed) {
    QvEventCenter->DispichEvent(QvEvent::updatePersentFirstPay, claimed);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, PRESENT_REDPOINT);
}

// Counts a payment for the activities. `product_id` is 0 for a message without a new purchase.
void countForActivities(int product_id) {
    DyActivity->changeResidentPayCharge(RoleData->player_info.charge);
    if (product_id && DyActivity->changeOnePayDataOfPay(product_id))
        QvEventCenter->DispichEvent(QvEvent::UpdateOnePay, 0);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, ACTIVITY_REDPOINT);
}

void announce(int product_id) {
    if (product_id) DyPay->openOrder.clear();
    announceFirstPay(false);
    QvEventCenter->DispichEvent(QvEvent::updatePaySuccess, product_id);
    QvEventCenter->DispichEvent(QvEvent::updatePayActivity);
    QvEventCenter->DispichEvent(QvEvent::updatePayTimes);
}

void onPayData(const wire::SPayData& msg) {
    int newest = 0, counted = 0;  // of several purchases only the first one counts for the activities
    for (const wire::PayData& record : msg.pay_datas()) {
        if (record.times() > DyPay->getTimes(record.product_id())) {
            newest = record.product_id();
            if (!counted) counted = newest;
        }
        store(record);
        DyPay->is_first_pay = true;
    }
    DyPay->is_first_pay_reward = msg.is_first_pay_reward();
    countForActivities(counted);
    announce(newest);
}

// Tells the player what a purchase has brought, however it was paid for and whichever screen is open.
void tellOfArrival(int product_id, std::int64_t diamonds) {
    const auto& texts = Language->payui;
    const PayRow* product = ConfigData->st_pay.find(product_id);
    const bool isBonusMailed =
        edition().firstPurchaseByMail && product && shops::firstBonus(*product, DyPay->getTimes(product_id) - 1) > 0;
    if (diamonds > 0) MoveMessage->show((isBonusMailed ? texts.bonus_is_mailed : texts.pay_success_hint)(diamonds));
    if (product) RewardTip->addToShow(rewardsOf(ConfigData->st_reward.find(product->reward_id)));
}

void onPaySuccess(const wire::SPaySuccess& msg) {
    auto& player = RoleData->player_info;
    const int product_id = msg.pay_data().product_id();
    const std::int64_t gained = msg.diamond() - player.pink_diamond;
    SDKCenter->setEventInfo({{"userid", RoleData->user_id},
                             {"packid", std::to_string(product_id)},
                             {"pinkdiamondNum", std::to_string(std::abs(gained))},
                             {"dogcoinNum", "0"},
                             {"itemid", std::to_string(PROP_PINK_DIAMOND_ID)},
                             {"datetime", "0"}},
                            purchaseReport);
    player.pink_diamond = msg.diamond();
    player.charge = msg.charge();
    RoleData->vip_info.vip_level = msg.vip_level();
    store(msg.pay_data());
    QvEventCenter->DispichEvent(QvEvent::GCEchange);
    countForActivities(product_id);
    announce(product_id);
    tellOfArrival(product_id, gained);
}

void onMonthCardReward(const wire::SFetchMonthCardReward&) {
    const auto card = DyPay->PayDatas.find(DyPay->curr_month_card_id);
    if (card == DyPay->PayDatas.end()) return;
    card->second.is_got = true;
    card->second.month_card_day = card->second.month_card_day - 1;
}

struct PayCtrl : MessageHandlers {
    void init() override;

    Listening events;
};

const MessageHandlers::Offer offer(makes<PayCtrl>);

}  // namespace

void PayCtrl::init() {
    on<wire::SPayData>(onPayData);
    on<wire::SPaySuccess>(onPaySuccess);
    onSuccess<wire::SFetchFirstPayReward>([](const auto&) {
        DyPay->is_first_pay_reward = true;
        announceFirstPay(true);
    });
    onSuccess<wire::SFetchMonthCardReward>(onMonthCardReward);
    events.on(QvEvent::storeAnswered, [](StoreAnswer answer) {
        if (answer != StoreAnswer::beingConfirmed) DyPay->decided(answer == StoreAnswer::paid);
        DyPay->openOrder.clear();
    });
}
