#include <chrono>

#include "ClientTest.h"
#include "LocalServer.h"
#include "Player.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/PropData.h"
#include "app/Define.h"
#include "app/events/LoginEvents.h"
#include "app/events/RecipeEvents.h"
#include "engine/Patience.h"
#include "mission.pb.h"
#include "player.pb.h"
#include "reward.pb.h"
#include "scene.pb.h"

namespace {

// The real client talks to the real server, over a real connection.
struct OverASocket : ClientTest {
    OverASocket() : ClientTest(Country::Japan) {
        // A restarted server listens elsewhere.
        NetEngine->open = [this](const std::string& host, int) {
            return std::make_unique<net::Connection>(host, local.port, net::Connection::Options{});
        };
        RoleData->machine_info = "this machine";
        watch(QvEvent::CreatePlayer);
        watch(QvEvent::LoginSuccess);
    }

    // Runs frames until `happened` returns true. False if it never does. The client's clock stands still meanwhile, or
    // its patience with a silent server would run out as fast as this loop spins.
    template <class Happened>
    bool until(Happened happened) {
        const auto end = std::chrono::steady_clock::now() + patience;
        while (!happened() && std::chrono::steady_clock::now() < end) step(0);
        return happened();
    }
    bool hears(std::string_view event) {
        return until([&] { return std::ranges::find(events, event) != events.end(); });
    }

    void begin() {
        NetEngine->connect("127.0.0.1", local.port);
        ASSERT_TRUE(hears(QvEvent::CreatePlayer.name));
        wire::CCreatePlayer create;
        create.set_name("몽이네");
        create.set_icon_id(Default_headId);
        NetEngine->sendMessage(create);
        ASSERT_TRUE(hears(QvEvent::LoginSuccess.name)) << testing::PrintToString(log.lines);
        ASSERT_TRUE(until([] { return NetEngine->checkWaitingCount(); })) << "a request stays without its answer";
    }

    // Checks by another login that the server has stored what the client holds.
    void expectStored() {
        wire::CLogin login;
        login.set_machine_info(RoleData->machine_info);
        login.set_platform(RoleData->platform);
        login.set_server_id(RoleData->server_id);
        Player other(local.port);
        const auto stored = other.ask<wire::SLogin>(login).player_info();
        const auto& held = RoleData->player_info;
        EXPECT_EQ(std::tuple(stored.player_id(), stored.level(), stored.exp(), stored.gold(), stored.pink_diamond(),
                             stored.blue_diamond(), stored.zelk_coin()),
                  std::tuple(held.player_id, held.level, held.exp, held.gold, held.pink_diamond, held.blue_diamond,
                             held.zelk_coin));
        const auto props = other.ask<wire::SGetAllProp>(wire::CGetAllProp());
        EXPECT_GT(props.prop_datas_size(), 0);
        for (const auto& prop : props.prop_datas())
            EXPECT_EQ(PropData->getPropNums(prop.prop_id()), prop.num()) << prop.prop_id();
        const auto scene = other.ask<wire::SGetMainSceneInfo>(wire::CGetMainSceneInfo());
        EXPECT_EQ(std::tuple(scene.level(), scene.exp(), scene.chapter_id(), scene.gjs()),
                  std::tuple(held.ct_level, held.ct_exp, held.chapter_id, held.rating));
    }

    const ServedEdition withHelp{"Japan"};
    LocalServer local;
};

TEST_F(OverASocket, FromTheFirstStartToARestartedServer) {
    ASSERT_NO_FATAL_FAILURE(begin());
    EXPECT_EQ(RoleData->player_info.name, "몽이네");
    EXPECT_GT(RoleData->player_info.gold, 0);
    EXPECT_EQ(CTTileData->Tile_M, 6);

    // The connection drops with requests under way.
    wire::CGiveMission welcome;
    welcome.set_mission_id(10001);
    NetEngine->sendMessage(welcome);
    wire::CGetHelpReward help;
    help.set_help_id(1);
    NetEngine->sendMessage(help);
    NetEngine->reconnect();
    ASSERT_TRUE(until([] { return NetEngine->isNetConnected() && NetEngine->checkWaitingCount(); }));
    EXPECT_TRUE(dialogs.empty());
    EXPECT_EQ(RoleData->player_info.blue_diamond, 188 + 10);

    // The server dies with requests under way, and another takes its place.
    help.set_help_id(2);
    NetEngine->sendMessage(help);
    step(0);
    local.kill();
    local.start();
    NetEngine->reconnect();
    ASSERT_TRUE(until([] { return NetEngine->isNetConnected() && NetEngine->checkWaitingCount(); }));
    EXPECT_TRUE(dialogs.empty());
    EXPECT_EQ(RoleData->player_info.blue_diamond, 188 + 20);
    expectStored();
}

}  // namespace
