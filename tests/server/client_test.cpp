#include <chrono>

#include "LocalServer.h"
#include "app/ClientTest.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/PropData.h"
#include "app/Define.h"
#include "mail.pb.h"

namespace {

// The real client talks to the real server, over a real connection.
struct PlayedTest : ClientTest {
    PlayedTest() {
        // A restarted server listens elsewhere.
        NetEngine->open = [this](const std::string& host, int) {
            return std::make_unique<net::Connection>(host, local.port, net::Connection::Options{});
        };
        RoleData->machine_info = "this machine";
        watch(QvEvent::CreatePlayer);
        watch(QvEvent::LoginSuccess);
    }

    // Frames pass until it has happened; false when it never does.
    template <class Happened>
    bool until(Happened happened) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!happened() && std::chrono::steady_clock::now() < end) step(0.001);
        return happened();
    }
    bool hears(std::string_view event) {
        return until([&] { return std::ranges::find(events, event) != events.end(); });
    }

    LocalServer local;
};

TEST_F(PlayedTest, FromTheFirstStartToARestartedServer) {
    NetEngine->connect("127.0.0.1", local.port);
    ASSERT_TRUE(hears(QvEvent::CreatePlayer.name));
    wire::CCreatePlayer create;
    create.set_name("몽이네");
    create.set_icon_id(Default_headId);
    NetEngine->sendMessage(create);
    ASSERT_TRUE(hears(QvEvent::LoginSuccess.name)) << testing::PrintToString(log.lines);
    ASSERT_TRUE(until([] { return NetEngine->checkWaitingCount(); })) << "a request stays without its answer";
    EXPECT_EQ(RoleData->player_info.name, "몽이네");
    EXPECT_EQ(RoleData->player_info.gold, 288888);
    EXPECT_EQ(CTTileData->Tile_M, 6);

    // The connection drops with a request under way.
    NetEngine->sendMessage(wire::CMailList());
    NetEngine->reconnect();
    ASSERT_TRUE(until([] { return NetEngine->isNetConnected() && NetEngine->checkWaitingCount(); }));
    EXPECT_TRUE(dialogs.empty());

    // A new server knows the player, but not the session.
    local.kill();
    local.start();
    ASSERT_TRUE(until([&] { return !dialogs.empty(); }));
    events.clear();
    NetEngine->connect("127.0.0.1", local.port);
    EXPECT_TRUE(hears(QvEvent::LoginSuccess.name));
    EXPECT_EQ(RoleData->player_info.name, "몽이네");
}

}  // namespace
