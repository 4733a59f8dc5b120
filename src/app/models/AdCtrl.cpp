#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyAd.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/AdvertEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/AdvertTexts.h"

namespace {

constexpr int advertEvent = 123;

void addAd(const wire::ADData& record) {
    DyAd->addAd(record);
    if (const AdRow* row = ConfigData->st_ad.find(record.config_id()))
        SDKCenter->setEventInfo({{"adid", std::to_string(row->config_id)},
                                 {"itemid", std::to_string(row->prop_id)},
                                 {"num", std::to_string(row->porp_num)}},
                                advertEvent);
}

struct AdCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<AdCtrl>);

}  // namespace

void AdCtrl::init() {
    on<wire::SGetADInfo>([](const wire::SGetADInfo& msg) {
        for (const auto& record : msg.ad_datas()) addAd(record);
    });
    onSuccess<wire::SBuyAD>([](const wire::SBuyAD& msg) {
        if (msg.has_ad_data()) addAd(msg.ad_data());
        MoveMessage->show(Language->adui.ad_buy_success);
        QvEventCenter->DispichEvent(QvEvent::updateAdUI);
        QvEventCenter->DispichEvent(QvEvent::UpdateMainAd, msg.ad_data());
    });
    onSuccess<wire::SShardAD>([](const wire::SShardAD& msg) {
        if (msg.has_ad_data()) addAd(msg.ad_data());
    });
    onSuccess<wire::SAssistAD>([](const wire::SAssistAD& msg) {
        const int reward_id = ConfigData->st_const_data.number("ad_reward_id");
        if (msg.has_get_reward()) RewardTip->addToShow(rewardsOf(ConfigData->st_reward.find(reward_id)));
        MoveMessage->show(Language->adui.ad_assist_success);
    });
    on<wire::SAssistADByPlayer>([](const wire::SAssistADByPlayer& msg) {
        DyAd->changeAdAssistNum(msg.ad(), msg.assist_num());
        QvEventCenter->DispichEvent(QvEvent::advertLiked);
    });
}
