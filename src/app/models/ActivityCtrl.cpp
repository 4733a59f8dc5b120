#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/ActivityEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/ActivityFiles.h"
#include "app/models/MessageHandlers.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/MoveMessage.h"
#include "mission.pb.h"
#include "rules/Ids.h"

namespace {

void takeList(const wire::SActiveList& list) {
    const bool first = DyActivity->actives.empty();
    const auto missionsBefore = DyActivity->getActiveIds(LIMIT_MISSION);
    const auto discountsBefore = DyActivity->getActiveIds(MARK_DISCOUNT);
    if (first) DyActivity->forgetFilesOfOtherEdition();
    DyActivity->actives.clear();
    for (const auto& active : list.actives()) {
        DyActivity->actives[active.active_id()] = {active.active_id(), active.active_type(), active.last_change_time(),
                                                   active.start_time()};
    }
    if (!first && missionsBefore != DyActivity->getActiveIds(LIMIT_MISSION)) {
        requests::missions(MISSION_TYPE_LIMIT, false);
    }
    if (!first && discountsBefore != DyActivity->getActiveIds(MARK_DISCOUNT)) {  // the market offers discounted goods
        for (const int market : {Material_Type, Relish_Type}) requests::shop(market, false);
    }
    // The market, the chapter picker and the recruiting chances need these files even if the hub is never opened.
    for (const int type : {MARK_DISCOUNT, TIME_CHAPTER, TIME_RECRUIT, ASSIGN_CHAPTER}) ActivityFiles->loadFiles(type);
    QvEventCenter->DispichEvent(QvEvent::ActivityListChange);
}

template <class Records>
void takeTiers(int active_id, const Records& records) {
    for (const wire::DestData& tier : records)
        DyActivity->progress[active_id].tiers[tier.id()] = {tier.is_get(), tier.cur_num()};
}

void tellOfPack() {
    QvEventCenter->DispichEvent(QvEvent::updateActivityRedPoint, PAY);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, ACTIVITY_REDPOINT);
}

// Most replies don't say which activity or row they are about: their request does.
template <class Request, class Handler>
auto withRequest(Handler handler) {
    return [handler](const auto& reply) {
        if (const auto* request = NetEngine->answeredRequest<Request>()) handler(*request, reply);
    };
}

// Payments and spending have the same handlers: for a new total, for the answer with the player's progress, and for a
// claimed reward.

auto totalPushed(const Event<int>& event) {
    return [event](const auto& push) {
        DyActivity->progress[push.active_id()].total = push.cur_num();
        QvEventCenter->DispichEvent(event, push.active_id());
    };
}

template <class Request>
auto totalAnswered(const Event<int>& event) {
    return withRequest<Request>([event](const Request& request, const auto& reply) {
        takeTiers(request.active_id(), reply.dest_data());
        DyActivity->progress[request.active_id()].total = reply.cur_num();
        QvEventCenter->DispichEvent(event, request.active_id());
    });
}

template <class Request>
auto totalClaimed(const Event<int>& event) {
    return withRequest<Request>([event](const Request& request, const auto&) {
        DyActivity->progress[request.active_id()].tiers[request.num()].is_get = 1;
        QvEventCenter->DispichEvent(event, request.active_id());
    });
}

// Handles the messages about activities and their offers.
struct ActivityCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<ActivityCtrl>);

}  // namespace

void ActivityCtrl::init() {
    on<wire::SActiveList>(takeList);

    on<wire::SGetResidentPayInfo>([](const wire::SGetResidentPayInfo& msg) {
        DyActivity->residentPayInfo = {msg.rewards().begin(), msg.rewards().end()};
        DyActivity->residentPayCharge = msg.charge();
        tellOfPack();
    });
    onSuccess<wire::SGiveResidentPayReward>(
        withRequest<wire::CGiveResidentPayReward>([](const auto& request, const auto&) {
            DyActivity->residentPayInfo.insert(request.id());
            tellOfPack();
        }));

    on<wire::SGetUUIDPayInfo>([](const wire::SGetUUIDPayInfo& msg) {
        DyActivity->publicBetaPayRMB = msg.num();
        DyActivity->give_uuid_pay = msg.give_uuid_pay();
    });
    onSuccess<wire::SGiveUUIDPay>([](const auto&) {
        MoveMessage->show(Language->get_succeed);
        DyActivity->give_uuid_pay = true;
        QvEventCenter->DispichEvent(QvEvent::updatePublicBeta);
    });

    on<wire::SGetShopOddsInfo>([](const wire::SGetShopOddsInfo& msg) {
        for (const auto& goods : msg.dest_datas()) DyActivity->shopOddData[goods.id()] = goods.is_get();
    });
    onSuccess<wire::SBuyShopOddsItem>(withRequest<wire::CBuyShopOddsItem>([](const auto& request, const auto&) {
        ++DyActivity->shopOddData[request.id()];
        QvEventCenter->DispichEvent(QvEvent::updateSpecialOffer);
    }));

    on<wire::SGetDealerItemInfo>([](const wire::SGetDealerItemInfo& msg) {
        for (const auto& row : msg.dealer_item_datas()) DyActivity->propExchangeData[row.id()] = row.num();
    });
    onSuccess<wire::SDealerItem>(withRequest<wire::CDealerItem>(
        [](const auto& request, const auto&) { ++DyActivity->propExchangeData[request.id()]; }));

    on<wire::SUpdateConsume>(totalPushed(QvEvent::UpdateConsume));
    onSuccess<wire::SGetConsume>(totalAnswered<wire::CGetConsume>(QvEvent::GetConsume));
    onSuccess<wire::SGiveConsumeReward>(totalClaimed<wire::CGiveConsumeReward>(QvEvent::GiveConsumeReward));
    on<wire::SUpdateAddPay>(totalPushed(QvEvent::UpdateAddPay));
    onSuccess<wire::SGetAddPay>(totalAnswered<wire::CGetAddPay>(QvEvent::GetAddPay));
    onSuccess<wire::SGiveAddPayReward>(totalClaimed<wire::CGiveAddPayReward>(QvEvent::GiveAddPayReward));

    on<wire::SUpdateOnePay>([](const wire::SUpdateOnePay& push) {
        DyActivity->isUpdateOnePay = true;
        takeTiers(push.active_id(), push.dest_datas());
        QvEventCenter->DispichEvent(QvEvent::UpdateOnePay, push.active_id());
    });
    onSuccess<wire::SGetOnePay>(withRequest<wire::CGetOnePay>([](const auto& request, const auto& reply) {
        takeTiers(request.active_id(), reply.dest_data());
        QvEventCenter->DispichEvent(QvEvent::GetOnePay, request.active_id());
    }));
    onSuccess<wire::SGiveOnePayReward>(withRequest<wire::CGiveOnePayReward>([](const auto& request, const auto&) {
        ++DyActivity->progress[request.active_id()].tiers[request.id()].is_get;
        QvEventCenter->DispichEvent(QvEvent::UpdateOnePay, request.active_id());
    }));
}
