#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "../SampleBoard.h"
#include "../Screens.h"
#include "app/Activity/ActivityLayer.h"
#include "app/Activity/ActivitySpecialOffer.h"
#include "app/CTRank/CTRankLayer.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Market/MarketScene.h"
#include "app/MyApp.h"
#include "app/Pet/PetSummonLayer.h"
#include "app/events/ActivityEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/ServerTime.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/text/Catalogue.h"
#include "rules/Ids.h"
#include "shop.pb.h"

namespace {

constexpr std::int64_t day = 24 * 3600;

// Lists one of the local server's activities, as if it had begun `daysAgo` days ago. Its id is its type.
void list(const std::string& name, int daysAgo) {
    auto file = nlohmann::json::parse(std::ifstream(PROJECT_ROOT "/server/activity/" + name + ".json"));
    const int type = file["schedule"]["type"];
    const std::int64_t start = ServerTime->getTime() - daysAgo * day - day / 2;
    file["header"]["startTime"] = start;
    for (auto& row : file["body"]["rechargeType"]) {
        if (row.contains("goodsEndTime")) row["goodsEndTime"] = start + 7 * day;
        if (row.contains("starttime")) row["starttime"] = 0;
    }
    engine::files.write(DyActivityModule::getJsonFullName(type), engine::translated.inJson(file.dump()));
    DyActivity->actives[type] = {type, type, 0, start};
}

void listMissions() {
    wire::SGetMission missions;
    missions.set_mission_class(MISSION_TYPE_LIMIT);
    for (const auto& row : DyActivity->getJsonData(LIMIT_MISSION)->missions) {
        auto& mission = *missions.add_mission_datas();
        mission.set_mission_class(MISSION_TYPE_LIMIT);
        mission.set_mission_id(row.missionID);
        mission.set_is_finsh(missions.mission_datas_size() == 1);
        if (!mission.is_finsh()) mission.set_cur_plan(0);
    }
    MissionData->initMissionData(missions);
}

void openHub(int type, int daysAgo = 2) {
    for (const char* name : {"total_pay", "spend_diamonds", "single_pay", "special_offer", "exchange", "missions",
                             "blossom_chapter", "recruit", "discount_weekdays", "moon_contest"})
        list(name, daysAgo);
    listMissions();
    RoleData->create_time = ServerTime->getTime() - day;
    DyActivity->residentPayCharge = 400;
    DyActivity->residentPayInfo = {1};
    DyActivity->publicBetaPayRMB = 99'000;
    const int today = ServerTime->daysOnYear();
    DyPersent->signKoreaData = {.sign_id = 1, .sign_days = {today - 9, today - 4, today - 3, today - 1}};
    DyPersent->infoSignData({.sign_id = 1, .sign_day = 2});
    DyActivity->progress[TOTAL_PAY] = {660, {{150, {1}}}};
    DyActivity->progress[TOTAL_CONSUME] = {420, {{100, {1}}}};
    DyActivity->progress[SINGLE_PAY] = {0, {{150, {3, 3}}, {250, {1, 2}}}};
    wire::PropItemData points;
    points.set_prop_id(ASSIGN_CHAPTER_EPTID);
    points.set_num(1280);
    PropData->addProp(points);

    const auto open = DyActivity->getOpenActivityIds();
    if (!std::ranges::count(open, type, &DyActivityModule::ActiveData::active_type)) throw Screens::NotInThisEdition();
    NetEngine->onWait = nullptr;  // nobody will answer
    ScreenLayer::open<ActivityLayer>(type);
    QvEventCenter->DispichEvent(QvEvent::ActivityListChange);
    for (const auto& event : {QvEvent::GetAddPay, QvEvent::GetConsume, QvEvent::GetOnePay})
        QvEventCenter->DispichEvent(event, 0);
    answerWithSampleBoard(RANK_PROTO_ID, 1'284'500, 27);
    answerWithSampleBoard(ASSIGN_CHAPTER_RANKID, 5120, 12);
}

Screens::Open at(int type) {
    return [type] { openHub(type); };
}

const Screens activities{
    {"ActivityLayer", at(TIME_CHAPTER)},
    {"ActivityTotalPay", at(TOTAL_PAY)},
    {"ActivityConsume", at(TOTAL_CONSUME)},
    {"ActivitySinglePay", at(SINGLE_PAY)},
    {"ActivitySpecialOffer", at(SPECIAL_OFFER)},
    {"ActivitySpecialOffer/purchase",
     [] {
         openHub(SPECIAL_OFFER);
         ScreenLayer::open<SpecialspurchaseLayer>(DyActivity->getJsonData(SPECIAL_OFFER)->goods[2]);
     }},
    {"ActivityPropExchange", at(PROP_EXCHANGE)},
    {"ActivityLimitMission", at(LIMIT_MISSION)},
    {"ActivityTimeRecruit", at(TIME_RECRUIT)},
    {"PetSummonLayer/chancesUp",
     [] {
         list("recruit", 2);
         ScreenLayer::open<PetSummonLayer>();
     }},
    {"ActivityMarketDiscount", at(MARK_DISCOUNT)},
    {"MarketScene/discount",
     [] {
         list("discount_weekdays", 2);
         std::vector<wire::ShopGoodsData> offer(10);
         for (int slot = 0; slot < 10; ++slot) {
             offer[slot].set_goods_id(5001 + slot);
             offer[slot].set_index(slot + 1);
         }
         ShopData->refreshShopData(Relish_Type, offer);
         const auto seasonings = ScreenLayer::open<MarketScene>()->descendant("CheckBox_zuoliao")->worldPosition();
         engine::Loop::current()->dispatcher.fingerDown(0, seasonings);
         engine::Loop::current()->dispatcher.fingerUp(0);
     }},
    {"ActivityAssignChapter", at(ASSIGN_CHAPTER)},
    {"ActivityAssignChapter/over", [] { openHub(ASSIGN_CHAPTER, 6); }},
    {"ActivityPay", at(PAY)},
    {"ActivityRankReward", at(RANK_REWARD)},
    {"ActivityEveryDaySign", at(EVERY_DAY_SIGN)},
    {"ActivitySevenDaySign", at(SEVEN_DAY_SIGN)},
    {"ActivityPublicBeta", at(PUBLIC_BETA)},
    {"CTRankLayer/event",
     [] {
         list("moon_contest", 2);
         engine::settings.set("myDuan", CTRankData->selfDan);
         MyApp->enterScene("MainScene");
         ScreenLayer::open<CTRankLayer>(ASSIGN_CHAPTER_RANKID)->show(CTRankLayer::Page::eventRewards);
     }},
};

}  // namespace
