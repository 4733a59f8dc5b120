#include "../Business.h"
#include "../SampleBoard.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/Ad/AdLayer.h"
#include "app/Ad/AdRankLayer.h"
#include "app/Ad/AdShareLayer.h"
#include "app/Ad/AdWordLayer.h"
#include "app/Ad/AdvertParts.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/FriendData.h"
#include "app/MyApp.h"
#include "app/public/ServerTime.h"

namespace {

constexpr int fixedId = 1, contestId = 4;

void runAdverts() {
    const auto now = static_cast<int>(ServerTime->getTime());
    // The last advert is a bid for the next hour.
    for (const auto& [ad_id, begin] :
         {std::pair(fixedId, now - 600), {contestId, now - 600}, {contestId, now + 2000}}) {
        wire::ADData record;
        record.set_config_id(ad_id);
        record.set_begin_time(begin);
        record.set_copise(1);
        record.set_assist(3);
        DyAd->addAd(record);
    }
    DyAd->selfRank = 5;
}

void advertise() {
    runAdverts();
    MyApp->enterScene("MainScene");
}

template <class Dialog, class... Arguments>
void openOverBoard(const Arguments&... arguments) {
    advertise();
    const auto board = ScreenLayer::open<AdLayer>();
    board->addChild(engine::make<Dialog>(arguments...));
    board->run(engine::call([] { answerWithSampleBoard(currentContest(), 40, 250); }));
}

const Screens screens{
    {"MainAdNode", [] { runAdverts(), inBusiness(32); }},
    {"AdLayer",
     [] {
         advertise();
         ScreenLayer::open<AdLayer>();
     }},
    {"AdWordLayer", [] { openOverBoard<AdWordLayer>(ConfigData->st_ad.at(contestId)); }},
    {"AdShareLayer", [] { openOverBoard<AdShareLayer>(fixedId); }},
    {"AdShareLayer/friends",
     [] {
         FriendData->initData(
             {{101, 7, 6001, said("콩콩분식")}, {102, 100, 6002, said("세상에서제일긴이름")}, {103, 31, 6003, "Mia"}},
             {}, {});
         openOverBoard<AdShareLayer>(fixedId);
     }},
    {"AdRankLayer", [] { openOverBoard<AdRankLayer>(ConfigData->st_ad.at(contestId)); }},
    {"AdRankLayer/bonuses", [] { openOverBoard<AdRankLayer>(ConfigData->st_ad.at(contestId), AdRankLayer::AD_TYPE); }},
};

}  // namespace
