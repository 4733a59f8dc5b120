#include "server/missions.h"
#include "ClientTest.h"
#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PropData.h"
#include "app/Mission/MissionRewardTipJP.h"
#include "app/Ways.h"
#include "app/net/ErrorText.h"
#include "app/net/NetEngine.h"
#include "engine/files/Settings.h"
#include "error_message.pb.h"
#include "rules/formulas/Missions.h"
#include "rules/formulas/Recipes.h"
#include "rules/formulas/Tutorial.h"
#include "server/happened.h"
#include "server/lists.h"
#include "server/missions_save.pb.h"
#include "server/rewards.h"
#include "server/visit.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

enum State { open, finished, claimed };

MissionStateData mission(int mission_id, State state = open) {
    MissionStateData record;
    record.set_mission_class(mission_id == 99999 ? MISSION_TYPE_ECHIE : mission_id / 10000);
    record.set_mission_id(mission_id);
    record.set_is_finsh(state != open);
    record.set_is_get(state == claimed);
    return record;
}

std::vector<int> idsOf(const MissionDataModule::List& list) {
    std::vector<int> ids;
    for (const auto& record : list) ids.push_back(record.mission_id());
    return ids;
}

const std::string& described(int mission_id) { return ConfigData->st_mission.at(mission_id).mission_desc; }

struct MissionMessages : ClientTest {
    MissionMessages() {
        useGameFiles();
        ConfigData->init();
        logIn();
    }
    ~MissionMessages() override { engine::files = engine::Files(); }
    void list(int mission_class, std::initializer_list<MissionStateData> missions) {
        wire::SGetMission message;
        message.set_mission_class(mission_class);
        for (const auto& record : missions) *message.add_mission_datas() = record;
        receive(message);
    }
    template <class Push>
    void push(const MissionStateData& record) {
        Push message;
        *message.mutable_mission_data() = record;
        receive(message);
    }
    void grant(int mission_id) {
        wire::SGiveMission reply;
        reply.set_mission_id(mission_id);
        receive(reply);
    }
};

TEST_F(MissionMessages, AListIsSortedAndSiftedAndItsDotsAreThoseOfTheDay) {
    list(MISSION_TYPE_EVERY, {mission(30002, claimed), mission(30001, claimed), mission(30003, finished),
                              mission(30004), mission(30005), mission(40001), mission(39999)});
    EXPECT_THAT(idsOf(MissionData->dayMissionData), ElementsAre(30003, 30005, 30004, 30002));
    EXPECT_TRUE(MissionData->checkRedPoint());

    list(MISSION_TYPE_EVERY, {mission(30003)});
    list(MISSION_TYPE_LIMIT, {mission(70001, finished)});
    EXPECT_FALSE(MissionData->checkRedPoint());
    EXPECT_TRUE(MissionData->checkRedPoint(MISSION_TYPE_LIMIT));
}

TEST_F(MissionMessages, PushesCountOnlyForListedClassesAndKnownMissions) {
    push<wire::SAddNewMission>(mission(20001));
    list(MISSION_TYPE_LINE, {});
    MissionData->other_mission_num = MaxLineMissionDay - 1;
    push<wire::SAddNewMission>(mission(29999));
    push<wire::SFinshMission>(mission(20002, finished));
    EXPECT_THAT(MissionData->lineMissionData, IsEmpty());
    EXPECT_THAT(toasts, IsEmpty());

    auto begun = mission(20001);
    begun.set_begin_time(1234);
    push<wire::SAddNewMission>(begun);
    EXPECT_THAT(toasts, SizeIs(1));
    push<wire::SFinshMission>(mission(20001, finished));
    EXPECT_EQ(MissionData->getOneMissionData(20001)->begin_time(), 1234);
    MissionData->removeLineRedPoints();
    EXPECT_TRUE(MissionData->checkRedPoint()) << "in Korea, what can be claimed keeps its dot";
}

TEST_F(MissionMessages, ClaimedAchievementsStayOrGoAndTheSeasonsIsInNoList) {
    list(MISSION_TYPE_ECHIE, {mission(60001, finished), mission(60006, finished), mission(99999, finished)});
    for (const int mission_id : {60001, 60006}) grant(mission_id);
    ASSERT_THAT(MissionData->achievesData, SizeIs(2));
    EXPECT_THAT(MissionData->achievesData[0].Mission, IsEmpty());
    EXPECT_TRUE(MissionData->getOneMissionData(60006)->is_get());
    EXPECT_FALSE(MissionData->checkRedPoint());

    EXPECT_FALSE(MissionData->getOneMissionData(99999)->is_get());
    grant(99999);
    EXPECT_TRUE(MissionData->getOneMissionData(99999)->is_get());
}

struct Missions : Played {
    using Played::Played;
    void sell(int dishes) {
        server.happen(playerId(), [=](Visit& visit) {
            for (int i = 0; i < dishes; ++i) visit.tell(happened::DishSold{20002, 100, 10});
        });
        settle();
    }
    void start(int mission_id) {
        server.happen(playerId(), [=](Visit& visit) { startMission(visit, mission_id); });
        settle();
    }
    // Puts the player at this mission of the main road, with all missions before it done, and logs in again.
    void standAt(int mission_id, const std::function<void(Visit&)>& change = {}) {
        server.happen(playerId(), [&](Visit& visit) {
            auto& missions = *visit.saved<save::Missions>().mutable_missions();
            eraseIf(missions, [](const auto& record) { return record.mission_class() == MISSION_TYPE_MAIN; });
            const int place = missions::placeOnRoad(ConfigData->st_mission.at(mission_id));
            for (const MissionRow& row : ConfigData->st_mission) {
                if (row.mission_type == MISSION_TYPE_MAIN && missions::placeOnRoad(row) < place)
                    *missions.Add() = mission(row.mission_id, claimed);
            }
            if (change) change(visit);
            startMission(visit, mission_id);
        });
        restartClient();
    }
    engine::Node& rowOf(int mission_id) { return rowWith("ScrollView_1", described(mission_id)); }
};

TEST_F(Missions, TheMainLineIsClaimedCountedAndFollowedFromTheMainScreen) {
    tap("mainMission/Image_bg1");
    tap("Button_get");
    pass(3);
    EXPECT_EQ(PropData->getPropNums(59002), 50);
    EXPECT_THAT(texts("Text_1_M"), ElementsAre(described(10002), described(10001)));
    EXPECT_TRUE(shows(within(rowOf(10001), "Image_complete")));

    sell(2);
    EXPECT_EQ(text(within(rowOf(10002), "Image_jindu")), "2 / 3");
    EXPECT_FALSE(shows("CheckBox_mainline/Image_tip"));
    sell(1);
    EXPECT_TRUE(shows("CheckBox_mainline/Image_tip"));
    pass(0.5);
    tapQuickly("Button_get", 5);  // not meant for the next mission's button, which appears under the finger
    waitFor("MissionLayer/Button_goto");
    for (int i = 0; i < 40 && !canTap("Button_goto"); ++i) tapAt({600, 20}), pass(0.5);  // the new pet is shown first

    int arranged = 0;
    const Offer spy(Ways::arranging, [&](int) { ++arranged; });
    tap("Button_goto");
    EXPECT_FALSE(shows("MissionLayer"));
    EXPECT_THAT(text("mainMission"), HasSubstr("(3)"));
    tap("mainMission/Image_bg1");
    EXPECT_EQ(arranged, 2);
}

// In Japan's edition, the tutorial goes on until the restaurant reaches level 3.
struct MissionsAmidLessons : Missions {
    MissionsAmidLessons()
        : Missions({.edition = Country::Japan,
                    .player = [](save::Player& player) { player.mutable_info()->set_guide(tutorial::petLesson); }}) {}
};

TEST_F(MissionsAmidLessons, TheWayToArrangingIsTheOneThatTheyName) {
    standAt(10003);
    Ways::missions();
    toasts.clear();
    tap(within(rowOf(10003), "Button_goto"));
    EXPECT_THAT(toasts, ElementsAre(HasSubstr("模様替え")));
    tap("Button_guanbi");
    tap("Button_arrange");
    waitFor("Button_furniture");
}

TEST_F(Missions, PastTheEndOfTheMainRoadTheNoteGoesOnWithTheDayAndTheWeek) {
    server.happen(playerId(), [](Visit& visit) {
        auto& missions = *visit.saved<save::Missions>().mutable_missions();
        eraseIf(missions, [](const auto& record) { return record.mission_class() == MISSION_TYPE_MAIN; });
        for (const MissionRow& row : ConfigData->st_mission)
            if (row.mission_type == MISSION_TYPE_MAIN) *missions.Add() = mission(row.mission_id, claimed);
    });
    restartClient();
    EXPECT_THAT(text("mainMission"), HasSubstr("오늘도 문을 열었어요")) << "what can be claimed comes first";
    tap("mainMission/Image_bg1");
    tap(within(rowOf(30001), "Button_get"));
    pass(3);
    tap("Button_guanbi");
    EXPECT_THAT(text("mainMission"), HasSubstr("호감도를 1번"));
    for (const MissionRow& row : ConfigData->st_mission) {
        if (row.mission_type != MISSION_TYPE_EVERY) continue;
        server.happen(playerId(), [&](Visit& visit) { finishMission(visit, row.mission_id); });
        wire::CGiveMission claim;
        claim.set_mission_id(row.mission_id);
        if (row.mission_id != 30001) NetEngine->sendMessage(claim);
        settle();
    }
    EXPECT_THAT(text("mainMission"), HasSubstr("금화 5만 개"));
}

TEST_F(Missions, TheNoteLeadsToLikesAndCloversForWhichTheListHasNoButton) {
    for (const auto& [asked, place] :
         {std::pair{missions::LIKE_ADVERTS, "Image_shijie1"}, {missions::SEND_FRIEND_POINTS, "FileNode_friendship"}}) {
        standAt(std::ranges::find(ConfigData->st_mission, asked, &MissionRow::type_id)->mission_id);
        tap("mainMission/Image_bg1");
        EXPECT_TRUE(shows(place)) << asked;
    }
}

TEST_F(Missions, TheNoteNamesWhatIsFinishedAndElseTheRoadsStepBeforeWhatGrowsBesideIt) {
    constexpr int earnGold = 10035, reachLevelFifteen = 10036;
    standAt(earnGold);
    start(reachLevelFifteen);
    EXPECT_THAT(text("mainMission"), HasSubstr("금화 50만 개"));
    server.happen(playerId(), [](Visit& visit) { finishMission(visit, reachLevelFifteen); });
    settle();
    EXPECT_THAT(text("mainMission"), HasSubstr("15레벨"));
}

struct DishOfAStep : Missions {
    const MissionRow step = ConfigData->st_mission.at(10049);  // a copy, which outlives the client

    void followNoteWith(int grade, const std::function<void(save::Player&)>& change = {}) {
        standAt(step.mission_id, [&](Visit& visit) {
            grant(visit, RW_MENU, step.param2, 1);
            wire::FoodData& dish = *visit.player.mutable_recipes()->rbegin()->mutable_food_datas(0);
            dish.set_score(recipes::lowestScore(ConfigData->st_menu.at(step.param2), grade));
            if (change) change(visit.player);
        });
        tap("mainMission/Image_bg1");
    }
};

TEST_F(DishOfAStep, IsCookedAndThenNoteAndListLeadToTheMenu) {
    followNoteWith(step.param1 - 1);
    EXPECT_TRUE(shows("ScrollView_cailiao"));
    followNoteWith(step.param1);
    EXPECT_TRUE(shows("Button_onsale"));
    tap("Button_guanbi");
    Ways::missions();
    tap(within(rowOf(step.mission_id), "Button_goto"));
    tap("Button_onsale");
    tap("Button_YES");
    waitUntilGone("Button_YES");
    settle();
    tap("Button_guanbi");
    EXPECT_TRUE(shows(within(rowOf(step.mission_id), "Button_get")));
}

TEST_F(DishOfAStep, NeedsAPlaceAndFreshIngredients) {
    followNoteWith(step.param1, [](save::Player& player) {
        for (int other = 20010; player.menu_size() < 3; ++other) player.add_menu()->set_menu_id(other);
    });
    EXPECT_TRUE(shows("CheckBox_menu")) << "the player chooses what makes way";
    followNoteWith(step.param1, [](save::Player& player) { player.clear_materials(); });
    EXPECT_TRUE(shows("ScrollView_cailiao")) << "what is spent can only be cooked anew";
}

TEST_F(Missions, AStepHasItsNumberOnceAllBeforeItAreDone) {
    constexpr int step = 10050, before = 10035, besideRoad = 10028;
    standAt(step);
    const std::string& numbered = described(besideRoad);
    const std::string plain = numbered.substr(numbered.find(' ') + 1);
    tap("Button_mission");
    auto listed = texts("Text_1_M");
    listed.resize(3);
    EXPECT_THAT(listed, ElementsAre(described(step), plain, described(before)));
}

TEST_F(Missions, ATabShowsItsListAsItWasLeftAlsoRightAfterAClaim) {
    sell(20);
    tap("Button_mission");
    tap("CheckBox_weekly");
    drag("ScrollView_1", {0, 200});
    pass(2);  // until the screen has come to rest
    const auto weekly = texts("Text_1_M");
    const engine::Vec2 first = middleOf(*rowsOf("ScrollView_1").front());
    tap("CheckBox_daily");
    tap("Button_get");
    tap("CheckBox_weekly");
    pass(1);
    EXPECT_EQ(texts("Text_1_M"), weekly);
    EXPECT_EQ(middleOf(*rowsOf("ScrollView_1").front()), first);
}

TEST_F(Missions, TheDotOfTheMainScreenGoesOutWhenAllThatIsListedHasBeenClaimed) {
    sell(20);
    tap("Button_mission");
    tap("CheckBox_sideline");
    for (const int mission_class : {MISSION_TYPE_MAIN, MISSION_TYPE_LINE, MISSION_TYPE_EVERY}) {
        for (const auto& record : MissionDataModule::List(MissionData->getMissionDataType(mission_class))) {
            wire::CGiveMission claim;
            claim.set_mission_class(mission_class);
            claim.set_mission_id(record.mission_id());
            if (record.is_finsh()) NetEngine->sendMessage(claim), settle();
        }
    }
    EXPECT_FALSE(MissionData->checkRedPoint());
}

TEST_F(Missions, EveryMissionOfTheTableIsCounted) {
    for (const MissionRow& row : ConfigData->st_mission) start(row.mission_id);
    server.happen(playerId(), [](Visit& visit) {
        for (auto& adorn : *visit.player.mutable_adorns()) adorn.set_level(15);
        for (const MenuRow& recipe : ConfigData->st_menu) grant(visit, RW_MENU, recipe.menu_id, 1);
        for (auto& recipe : *visit.player.mutable_recipes()) {
            auto& dish = *recipe.mutable_food_datas(0);
            dish.set_score(1'000'000);
            auto& entry = *visit.player.add_menu();
            entry.set_menu_id(dish.menu_id());
            entry.set_gird_id(dish.gird_id());
            visit.tell(happened::DishSold{dish.menu_id(), 100, 10});
        }
        visit.tell(happened::DishDeveloped{20002, 1});
        visit.tell(happened::PetsDrawn{1, 1});
        visit.tell(happened::PetFed{6001, 1});
        visit.tell(happened::FriendPointsSent{1});
        visit.tell(happened::AdvertLiked{});
        visit.tell(happened::LeagueEntered{1});
    });
    settle();
    for (const MissionRow& row : ConfigData->st_mission) {
        if (MissionDataModule::isHideMission(row.mission_id)) continue;  // the end of a season completes it
        const MissionStateData* counted = MissionData->getOneMissionData(row.mission_id);
        EXPECT_TRUE(counted && counted->cur_plan() > 0) << row.mission_id;
    }
}

TEST_F(Missions, WhatAnUpdateAddsReachesThoseWhoArePastIt) {
    const auto& rows = ConfigData->st_mission;
    const auto isFirstAchievement = [](const MissionRow& row) {
        return row.mission_type == MISSION_TYPE_ECHIE && row.pre_id == 0;
    };
    const int achievement = std::ranges::find_if(rows, isFirstAchievement)->mission_id;
    const int next = std::ranges::find(rows, 10001, &MissionRow::pre_id)->mission_id;
    ASSERT_FALSE(MissionData->getOneMissionData(next));
    server.happen(playerId(), [&](Visit& visit) {
        auto& missions = *visit.saved<save::Missions>().mutable_missions();
        eraseIf(missions, [&](const auto& mission) { return mission.mission_id() == achievement; });
        std::ranges::find(missions, 10001, &wire::MissionStateData::mission_id)->set_is_get(1);
    });
    restartClient();
    for (const int added : {achievement, next}) EXPECT_TRUE(MissionData->getOneMissionData(added)) << added;
}

TEST_F(Missions, WhoWasSavedOnAnEarlierMainRoadHasSomethingToDoAndEarnsEachStepOnce) {
    // The road once branched into these two after 10037, and was a single row otherwise.
    constexpr int guests = 10038, parted = 10044;
    const auto growsByItself = {missions::REACH_RESTAURANT_LEVEL, missions::REACH_PLAYER_LEVEL, missions::SERVE_GUESTS};
    struct Saved {
        std::vector<int> at;
        int missing = 0;  // a step that the road didn't have yet
    };
    for (const auto& [at, missing] : {Saved{{10028}},
                                      {{10031}},
                                      {{10034}},
                                      {{10035}},
                                      {{10036}},
                                      {{10037}},
                                      {{parted, guests}},
                                      {{10060, guests}},
                                      {{guests}, parted},
                                      {{10036}, 10005}}) {
        SCOPED_TRACE(testing::PrintToString(at));
        std::set<int> due, done;
        for (int step : at)
            while (step != 10001) done.insert(step = step == parted ? 10037 : step - 1);
        done.erase(missing);
        for (const MissionRow& row : ConfigData->st_mission)
            if (row.mission_type == MISSION_TYPE_MAIN && !done.contains(row.mission_id)) due.insert(row.mission_id);
        server.happen(playerId(), [&](Visit& visit) {
            auto& missions = *visit.saved<save::Missions>().mutable_missions();
            eraseIf(missions, [](const auto& record) { return record.mission_class() == MISSION_TYPE_MAIN; });
            for (const int step : done) *missions.Add() = mission(step, claimed);
            for (const int step : at) {
                *missions.Add() = mission(step);
                if (step == guests) missions.rbegin()->set_cur_plan(1);
            }
        });
        restartClient();
        const auto& road = MissionData->mainMissionData;
        EXPECT_TRUE(std::ranges::any_of(road, [&](const MissionStateData& step) {
            const auto asked = ConfigData->st_mission.at(step.mission_id()).type_id;
            return !step.is_get() && !std::ranges::count(growsByItself, asked);
        })) << "all that he could do is wait";
        if (std::ranges::count(at, guests)) EXPECT_EQ(MissionData->getOneMissionData(guests)->cur_plan(), 1);

        std::vector<int> earned;
        while (!road.empty() && !road.front().is_get()) {
            const int id = road.front().mission_id();
            ASSERT_LT(earned.size(), due.size()) << id << " once more";
            earned.push_back(id);
            server.happen(playerId(), [=](Visit& visit) { finishMission(visit, id); });
            wire::CGiveMission claim;
            claim.set_mission_id(id);
            NetEngine->sendMessage(claim);
            settle();
        }
        EXPECT_THAT(earned, testing::UnorderedElementsAreArray(due));
    }
}

TEST_F(Missions, WhoWasSavedAtAMissionThatHasChangedSinceGoesOnWithWhatCountsNow) {
    constexpr int threeLikes = 10022, fourTables = 10003;  // the room has two tables, of level 1
    struct Case {
        int mission_id, counted;
        State saved;
        int counts;
        State now;
    };
    for (const auto& [mission_id, counted, saved, counts, now] : {Case{threeLikes, 2, open, 2, open},
                                                                  {threeLikes, 3, open, 3, finished},
                                                                  {threeLikes, 5, open, 3, finished},
                                                                  {threeLikes, 9, finished, 3, finished},
                                                                  {fourTables, 9, open, 0, open},
                                                                  {fourTables, 10, finished, 4, finished}}) {
        SCOPED_TRACE(testing::Message() << mission_id << ", " << counted);
        server.happen(playerId(), [&](Visit& visit) {
            auto& missions = *visit.saved<save::Missions>().mutable_missions();
            eraseIf(missions, [=](const auto& record) { return record.mission_id() == mission_id; });
            *missions.Add() = mission(mission_id, saved);
            missions.rbegin()->set_cur_plan(counted);
            visit.tell(happened::DishSold{20002, 100, 10});  // counts for other missions
        });
        restartClient();
        const MissionStateData& held = *MissionData->getOneMissionData(mission_id);
        EXPECT_EQ(held.cur_plan(), counts);
        EXPECT_EQ(held.is_finsh(), now == finished);
    }
}

TEST_F(Missions, ASideMissionRunsOutUnlessItWasFinishedAndItsRewardOutlastsTheNight) {
    // The first one wants 20 guests within an hour, the second one two newly developed dishes within four hours.
    for (const int mission_id : {20001, 20003}) start(mission_id);
    tap("Button_mission");
    tap("CheckBox_sideline");
    EXPECT_FALSE(shows("CheckBox_sideline/Image_tip"));
    jump(15 * minute);
    pass(2);
    EXPECT_THAT(text(within(rowOf(20001), "Text_time_M")), testing::StartsWith("00:44:5"));

    sell(20);
    jump(4 * hour);
    pass(2);
    EXPECT_FALSE(showsText(described(20003)));
    server.happen(playerId(), [](Visit& visit) {
        for (int i = 0; i < 2; ++i) visit.tell(happened::DishDeveloped{20002, 1});
    });

    jump(10 * hour);
    settle();
    pass(2);
    EXPECT_EQ(text("Text_limit"), "2/10");
    EXPECT_FALSE(MissionData->getOneMissionData(20003) && MissionData->getOneMissionData(20003)->is_finsh());
    tap(within(rowOf(20001), "Button_get"));
    pass(1);
    EXPECT_FALSE(showsText(described(20001)));
}

TEST_F(Missions, WhoClaimsInTheDaysLastSecondHearsThatTheRewardIsInTheMail) {
    const auto& ofTheDay = MissionData->dayMissionData;
    sell(100);
    const auto done = std::ranges::find_if(ofTheDay, [](const auto& mission) { return mission.is_finsh(); });
    ASSERT_NE(done, ofTheDay.end());
    wire::CGiveMission claim;
    claim.set_mission_id(done->mission_id());
    jumpTo({2024, 5, 15, 23, 59, 58});
    pass(0.5);
    NetEngine->sendMessage(claim);
    pass(0.9);
    EXPECT_THAT(dialogs, testing::ElementsAre(error_message_string(wire::PRIZE_MAILED)));
    EXPECT_GT(std::ranges::count(MailData->mail_list, "미션 선물을 두고 가셨어요", &MailDataModule::Mail::title), 0);
}

TEST_F(Missions, ASeriesOfAchievementsOpensAndShowsWhatWaitsInIt) {
    tap("Button_mission");
    tap("CheckBox_achievement");
    EXPECT_FALSE(shows("ACHIEVEREDPOINT"));
    sell(100);
    EXPECT_THAT(findAll("ACHIEVEREDPOINT"), SizeIs(1));
    tap("Image_close");
    tap(within(rowOf(60001), "Button_get"));
    pass(1);
    EXPECT_FALSE(shows("ACHIEVEREDPOINT"));
    EXPECT_EQ(text(within(rowOf(60002), "Image_jindu")), "100 / 500");
    tap("Image_open1");
    EXPECT_FALSE(shows("Image_jindu"));
    EXPECT_EQ(texts("Text_series").front(), "1 / 5") << "what was claimed counts, though it has left the list";
}

struct MissionsInJapan : Missions {
    MissionsInJapan() : Missions({.edition = Country::Japan}) {}
};

TEST_F(MissionsInJapan, ClerksHandOverOneRewardAfterAnotherAndAreInNobodysWay) {
    engine::settings.set("missionGuide", 10000);
    tap("Button_mission");
    tap("Button_get");
    waitFor("FileNode_strip");
    EXPECT_TRUE(canTap("CheckBox_weekly")) << "while he comes";
    MissionRewardTip->addToShow({RW_PROP, PROP_GOLD_ID, 1});
    pass(0.5);
    EXPECT_EQ(text("FileNode_strip/Text_name_M"), ConfigData->st_prop.at(59002).name);
    const std::vector second{ConfigData->st_prop.at(PROP_GOLD_ID).name};
    ASSERT_TRUE(playUntil([&] { return texts("FileNode_strip/Text_name_M") == second; }, 8));
    tap("CheckBox_weekly");
    tap("Button_guanbi");
    EXPECT_TRUE(shows("FileNode_strip"));
    waitUntilGone("FileNode_strip", 8);
}

TEST_F(MissionsInJapan, APetWhoseOwnerHasSeenHerPageIsNotPresentedAsNew) {
    engine::settings.set("petGuide", 10000);
    constexpr int brought = 6009;
    const auto bring = [this] { server.happen(playerId(), [](Visit& visit) { grant(visit, RW_HERO, brought, 1); }); };
    bring();
    settle();
    Ways::petDetail(brought);
    pass(1);
    tap("Button_guanbi");
    pass(1);
    bring();
    settle();
    MissionRewardTip->addToShow({RW_HERO, brought, 1});
    waitFor("FileNode_strip");
}

}  // namespace
