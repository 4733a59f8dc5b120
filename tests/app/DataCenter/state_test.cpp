#include "ClientTest.h"
#include "Editions.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/PropData.h"
#include "app/Define.h"
#include "app/events/ItemEvents.h"
#include "app/events/LoginEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/ShopEvents.h"
#include "engine/Platform.h"
#include "mission.pb.h"
#include "player.pb.h"
#include "reward.pb.h"
#include "scene.pb.h"
#include "shop.pb.h"
#include "sign.pb.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

wire::SPropChange propChange(int prop_id, std::int64_t num) {
    wire::SPropChange change;
    change.mutable_prop_data()->set_prop_id(prop_id);
    change.mutable_prop_data()->set_num(num);
    return change;
}

struct StateTest : ClientTest {
    StateTest() : ClientTest(Country::Japan) { logIn(); }
};

TEST_F(StateTest, SpentCurrencyIsReportedAndEarnedIsNot) {
    const struct {
        int prop_id, report;
        const char *used, *left;
    } cases[] = {
        {PROP_GOLD_ID, 143, "usegold", "leftgold"},
        {PROP_PINK_DIAMOND_ID, 141, "usepinkdiamond", "leftpinkdiamond"},
        {PROP_ZELK_COIN_ID, 142, "usecoind", "leftcoin"},
        {PROP_FRIEND_POINT, 144, "used_friendpoint", "left_friendpoint"},
        {PROP_BLUE_DIAMOND_ID, 0, "", ""},
        {50001, 0, "", ""},
    };
    for (const auto& [prop_id, report, used, left] : cases) {
        SCOPED_TRACE(prop_id);
        reports.clear();
        receive(propChange(prop_id, 100));
        EXPECT_TRUE(reports.empty());
        receive(propChange(prop_id, 70));
        EXPECT_EQ(PropData->getPropNums(prop_id), 70);
        if (report)
            EXPECT_THAT(reported(report), IsSupersetOf(Fields{{used, "30"}, {left, "70"}}));
        else
            EXPECT_TRUE(reports.empty());
    }
}

TEST_F(StateTest, RewardsOfAnItemAreShownOnce) {
    wire::SUseProp reply;
    for (int i = 0; i < MaxPropReward; ++i) {
        auto& reward = *reply.add_reward_datas();
        reward.set_type(RW_PROP);
        reward.set_reward_id(PROP_GOLD_ID);
    }
    receive(reply);
    EXPECT_EQ(rewards.size(), std::size_t(MaxPropReward));

    watch(QvEvent::usePropGetRewardData);  // as the open warehouse does, which shows the rewards itself
    receive(reply);
    EXPECT_EQ(rewards.size(), std::size_t(MaxPropReward));
    EXPECT_EQ(events.size(), 1u);

    reply.add_reward_datas();  // too many for any panel
    receive(reply);
    EXPECT_EQ(events.size(), 1u);
    EXPECT_EQ(toasts.size(), 1u);

    reply.set_ret(wire::PROP_NOT_ENOUGH);
    receive(reply);
    EXPECT_EQ(dialogs.size(), 1u);
}

TEST_F(StateTest, LevelsAndExperience) {
    std::int64_t gain = 0;
    QvEventCenter->RegisterEvent(QvEvent::updataExpTx, this, [&](const ExpGain& exp) { gain = exp.add_player_exp; });
    wire::SChangeExp exp;
    exp.set_cur_exp(900);
    receive(exp);
    EXPECT_EQ(gain, 900);
    wire::SChangeLevel level;
    level.set_cur_level(6);
    level.set_cur_exp(50);
    receive(level);
    EXPECT_EQ(gain, -850);
    EXPECT_EQ(RoleData->player_info.level, 6);
    EXPECT_THAT(reported(104), IsSupersetOf(Fields{{"playerLevel", "6"}}));
}

TEST_F(StateTest, AReconnectionChangesOnlyWhatItBrings) {
    RoleData->player_info.gold = 5;
    RoleData->vip_info.vip_level = 3;
    wire::SReconnect back;
    back.set_gold(0);
    receive(back);
    EXPECT_EQ(RoleData->player_info.gold, 0);
    EXPECT_EQ(RoleData->vip_info.vip_level, 3);
}

TEST_F(StateTest, TheRoomGrowsAfterItsNewContentIsThere) {
    for (const auto& event : {QvEvent::LoginSuccess, QvEvent::updatePlayer, QvEvent::InitFurniture}) watch(event);
    wire::SGetMainSceneInfo scene;
    scene.set_width(8);
    scene.set_height(8);
    receive(scene);
    EXPECT_THAT(events, ElementsAre("Login.success", "Player.updatePlayer"));

    wire::SSceneChangeLevel level;
    level.set_level(2);
    level.set_width(9);
    level.set_height(9);
    server.handled.clear();
    server.push(level);
    step();
    EXPECT_TRUE(sent<wire::CGetMainSceneInfo>().empty()) << "what the player does comes first";
    CTAdornData->letRoomGrow();
    step();
    ASSERT_EQ(sent<wire::CSetBusiness>().size(), 1u);
    EXPECT_FALSE(sent<wire::CSetBusiness>()[0].business());
    EXPECT_EQ(sent<wire::CGetMainSceneInfo>().size(), 1u);
    step();
    EXPECT_EQ(events.back(), "Map.InitFurniture");
}

TEST_F(StateTest, HeadIconsRunOutByTheServersClock) {
    wire::SGetAllHeads heads;
    const std::int64_t now = ServerTime->getTime();
    for (const auto& [icon, end] : {std::pair{6001, std::int64_t(-1)}, {6002, now + 30}, {6003, now - 30}}) {
        auto* head = heads.add_head_datas();
        head->set_icon_id(icon);
        head->set_end_time(end);
    }
    receive(heads);
    EXPECT_EQ(DyHeadIcon->getUseTime(6001), -1);
    EXPECT_NEAR(static_cast<double>(DyHeadIcon->getUseTime(6002)), 30, 1);
    EXPECT_EQ(DyHeadIcon->getUseTime(6003), 0);
    EXPECT_FALSE(DyHeadIcon->isOwnHead(6004));
}

TEST_F(StateTest, HelpRewardsAreCountedOnce) {
    DyHelper->setHelpReward(5);
    wire::SGetHelpReward reward;
    reward.set_help_id(DyHelper->getHelpIdOfType(PET_SUMMON_HELP));
    receive(reward);
    receive(reward);
    for (int screen = 1; screen <= HELP_TYPE_LEN; ++screen) EXPECT_EQ(DyHelper->isClickOnIt(screen), screen <= 3);
}

TEST_F(StateTest, OfPurchasesMadeMeanwhileTheFirstCountsForTheActivities) {
    useGameFiles();
    ConfigData->init();
    DyActivity->actives[SINGLE_PAY] = {SINGLE_PAY, SINGLE_PAY};
    auto& tiers = DyActivity->progress[SINGLE_PAY].tiers = {{150, {}}, {250, {}}};
    wire::SPayData news;
    for (const int product : {1, 2}) {
        auto& record = *news.add_pay_datas();
        record.set_product_id(product);
        record.set_times(1);
    }
    int announced = 0;
    QvEventCenter->RegisterEvent(QvEvent::updatePaySuccess, this, [&](int product) { announced = product; });
    receive(news);
    EXPECT_EQ(tiers.at(150).cur_num, 1);
    EXPECT_EQ(tiers.at(250).cur_num, 0);
    EXPECT_EQ(announced, 2);
    engine::files = engine::Files();
}

struct LoginTest : ClientTest {
    LoginTest() : ClientTest(Country::Japan) {}
};

TEST_F(LoginTest, ANewGuestGetsAPlayerAndKeepsTheAccount) {
    watch(QvEvent::CreatePlayer);
    watch(QvEvent::LoginSuccess);
    const wire::SLogin success = server.login;
    server.login.set_ret(wire::CREATE_PLAYER);
    server.login.set_user_id("guest-1");
    NetEngine->connect("server", 8400);
    pass(1);
    EXPECT_THAT(events, ElementsAre("Login.CreatePlayer"));
    EXPECT_EQ(RoleData->user_id, "guest-1");
    EXPECT_FALSE(RoleData->has_login);

    server.login = success;
    NetEngine->sendMessage(wire::CCreatePlayer());
    pass(1);
    EXPECT_THAT(events, ElementsAre("Login.CreatePlayer", "Login.success"));
    EXPECT_THAT(reported(1), IsSupersetOf(Fields{{"player_id", "7"}})) << "reported as a new player";
    EXPECT_EQ(ServerTime->getTime(), success.server_time() + 1);
    // After the login, CFirstPack goes first, and then all the other requests at once.
    const auto& sent = server.handled;
    ASSERT_EQ(sent.size(), 3 + 40u);
    EXPECT_EQ(sent[2].number, wire::game_cmd::CFirstPack);
    EXPECT_EQ(sent[3].number, wire::game_cmd::CGetLoginWorldMessage);
    EXPECT_EQ(sent.back().number, wire::game_cmd::CGetSelfDan);

    // The server may find this device under another id. The client takes that id over.
    server.login.set_ret(wire::CREATE_PLAYER);
    server.login.set_user_id("guest-2");
    NetEngine->connect("server", 8400);
    pass(1);
    EXPECT_EQ(RoleData->user_id, "guest-2");
}

TEST_F(LoginTest, DevelopersHearOfOtherTablesAndPlayOn) {
    engine::platform.globals["DEBUG"] = 2;
    server.login.set_table_md5("theirs");
    logIn();
    EXPECT_EQ(dialogs.size(), 1u);
    EXPECT_TRUE(sent<wire::CGetMainSceneInfo>().empty());
    for (const auto& dialog : dialogs) dialog.callback(true);
    step();
    EXPECT_EQ(sent<wire::CGetMainSceneInfo>().size(), 1u);
    engine::platform.globals["DEBUG"] = {};
}

// Eight days in a row, on a device that sleeps most of the time: each day's requests go out once, when the day begins
// for the server.
class DayTest : public ClientTest, public testing::WithParamInterface<Country> {
protected:
    DayTest() : ClientTest(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Editions, DayTest, testing::ValuesIn(eachEdition()));

TEST_P(DayTest, BringsItsRequestsOnce) {
    constexpr std::int64_t hour = 3600, day = 24 * hour;
    const std::int64_t zone = editionOf(GetParam()).zone * hour;
    constexpr std::int64_t monday = 1'704'067'200;    // 2024-01-01, 00:00 UTC
    const std::int64_t begin = monday - zone + hour;  // 1 o'clock for the server: the market changes the same morning
    server.login.set_server_time(begin);
    logIn();
    pass(1);
    server.handled.clear();

    std::vector<std::int64_t> signs, markets, weeks;
    const auto note = [&](std::vector<std::int64_t>& times, std::size_t requests) {
        if (requests) times.push_back((ServerTime->getTime() + zone - monday) / hour);
        EXPECT_LE(requests, 1u);
    };
    while (ServerTime->getTime() < begin + 8 * day) {
        step(1, 977);
        step(1);
        note(signs, sent<wire::CGetSiginInfo>().size());
        note(markets, std::ranges::count(sent<wire::CGetShopData>(), Relish_Type, &wire::CGetShopData::shop_id));
        note(weeks,
             std::ranges::count(sent<wire::CGetMission>(), MISSION_TYPE_WEEK, &wire::CGetMission::mission_class));
        server.handled.clear();
    }
    EXPECT_THAT(signs, ElementsAre(24, 48, 72, 96, 120, 144, 168, 192));
    EXPECT_THAT(markets, ElementsAre(4, 28, 52, 76, 100, 124, 148, 172));
    EXPECT_THAT(weeks, ElementsAre(168));
}

TEST_F(StateTest, TheCalendarReadsAsOnTheServersWall) {
    // Sunday, 2024-02-25, 15:05:09 UTC = Monday 00:05:09 in Japan.
    ServerTime->setTime(1'708'873'509);
    EXPECT_EQ(ServerTime->dayOfToday(), 1);
    EXPECT_EQ(ServerTime->hourOfNow(), 0);
    EXPECT_EQ(ServerTime->hourOrMinute(), "0:05");
    EXPECT_EQ(ServerTime->dayAmountOfTimes(), 29);
    EXPECT_EQ(ServerTime->findWeekDayTimes(7).day, 3);
    EXPECT_EQ(ServerTime->nextWeekDayTimes(1), 7 * 86400 - 309);
    ServerTime->setTime(1'708'873'509 - 3600);  // Sunday there too
    EXPECT_EQ(ServerTime->dayOfToday(), 7);
    EXPECT_EQ(ServerTime->dayOfTimes(), 0);
    EXPECT_EQ(ServerTimeModule::secondToHHMMSS(360'000), "100:00:00");
}

TEST(EventCenter, ListenersMayComeAndGoWhileTheyAreCalled) {
    QvEventCenterModule center;
    int a = 0, b = 0, calls = 0;
    EXPECT_TRUE(center.DispichEvent(QvEvent::updatePlayer)) << "nobody listens";
    // Whichever handler is called first removes the other one and itself.
    const auto handler = [&] {
        ++calls;
        center.RemoveEvent(QvEvent::updatePlayer, &a);
        center.RemoveAllEvents(&b);
        center.RegisterEvent(QvEvent::updatePlayer, &calls, [&] { calls += 100; });
    };
    center.RegisterEvent(QvEvent::updatePlayer, &a, [&] { calls += 1000; });
    center.RegisterEvent(QvEvent::updatePlayer, &a, handler);  // takes the place of the first
    center.RegisterEvent(QvEvent::updatePlayer, &b, handler);
    EXPECT_FALSE(center.DispichEvent(QvEvent::updatePlayer));
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(center.DispichEvent(QvEvent::updatePlayer));
    EXPECT_EQ(calls, 101);
}

}  // namespace
