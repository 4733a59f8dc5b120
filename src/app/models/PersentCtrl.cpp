#include "app/DataCenter/DyPersent.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "rules/formulas/SignIn.h"
#include "shop.pb.h"
#include "sign.pb.h"

namespace {

constexpr int signInReport = 118;

void announce(DyPersentModule::Page page) {
    QvEventCenter->DispichEvent(QvEvent::UpdateDayData, page);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, PRESENT_REDPOINT);
}

void onMallInfo(const wire::SGetMallInfo& msg) {
    DyPersentModule::Purchases all;
    for (const auto& info : msg.mall_infos()) all[{info.shop_id(), info.gift_id()}] = info.buy_num();
    DyPersent->infoMallData(std::move(all));
    announce(DyPersent->LB);
}

void onBuyMall(const wire::SBuyMall&) {
    if (const auto* asked = NetEngine->answeredRequest<wire::CBuyMall>())
        DyPersent->setMallTimesData(asked->shop_id(), asked->gift_id());
}

void onWeek(const wire::SGetSiginInfo& msg) {
    DyPersent->infoSignData({msg.sigin_id(), msg.day(), msg.get() != 0});
    announce(DyPersent->QD);
}

void onWeekSigned(const wire::SGetSiginReward& msg) {
    DyPersent->infoSignData({DyPersent->signData.sign_id, msg.day(), true});
    SDKCenter->setEventInfo({{"dayN", std::to_string(signin::dayJustSigned(msg.day()))}}, signInReport);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, PRESENT_REDPOINT);
}

void onMonth(const wire::SGetSignInfo2& msg) {
    auto& month = DyPersent->signKoreaData = {};
    month.sign_id = msg.sign_id();
    for (const auto& entry : msg.sign_data()) {
        month.sign_days.insert(entry.sign_day());
        month.full_reward = entry.full_reward() == 1;
    }
    announce(DyPersent->QDKE);
}

// Handles the messages about sign-ins and gift packs.
struct PersentCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<PersentCtrl>);

}  // namespace

void PersentCtrl::init() {
    on<wire::SGetMallInfo>(onMallInfo);
    onSuccess<wire::SBuyMall>(onBuyMall);
    on<wire::SGetSiginInfo>(onWeek);
    onSuccess<wire::SGetSiginReward>(onWeekSigned);
    on<wire::SGetSignInfo2>(onMonth);
    onSuccess<wire::SGetSignReward2>(
        [](const auto& msg) { DyPersent->signKoreaData.sign_days.insert(msg.sign_day()); });
    onSuccess<wire::SGetFullSign2>([](const auto&) { DyPersent->signKoreaData.full_reward = true; });
}
