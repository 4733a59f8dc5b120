// The way from the first start to the main screen, as a player goes it: the whole client, a finger, and a real server.
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>

#include "Player.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/Game.h"
#include "app/net/NetEngine.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Settings.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "server/LocalServer.h"

using namespace engine;

namespace {

constexpr const char* restaurant = "몽이네";

// One run of the client. What it writes stays in the device's folder for the next run.
class Client {
public:
    explicit Client(const std::string& device)
        : game(loop, {.package = PROJECT_ROOT, .pictures = BUILD_ROOT "/pictures", .writable = device}) {
        game.start();
    }

    // Frames pass until it has happened; false when it never does. The server's time is the real one: so is the game's.
    template <class Happened>
    bool until(Happened happened) {
        using Clock = std::chrono::steady_clock;
        const auto start = Clock::now();
        for (auto last = start; !happened() && last < start + std::chrono::seconds(20);) {
            const auto now = Clock::now();
            loop.step(std::chrono::duration<double>(now - last).count());
            last = now;
        }
        return happened();
    }

    Node* find(std::string_view name) const { return loop.scene() ? loop.scene()->descendant(name) : nullptr; }
    bool shows(std::string_view name) const {
        const Node* node = find(name);
        return node && node->isShown();
    }

    // Waits for the thing and taps its middle.
    testing::AssertionResult tap(std::string_view name) {
        if (!until([&] { return shows(name); }))
            return testing::AssertionFailure() << "no " << name << " among " << seen();
        loop.advance(0.5);                   // it may still be opening
        if (!shows(name)) return tap(name);  // or have been on its way out
        tapOn(*find(name));
        return testing::AssertionSuccess();
    }
    void tapOn(const Node& node) { tapAt(node.toWorld({node.size().width / 2, node.size().height / 2})); }
    void tapAt(Vec2 point) {
        loop.dispatcher.fingerDown(0, point);
        loop.advance(0.05);
        loop.dispatcher.fingerUp(0);
        loop.advance(0.05);
    }

    bool agreeToTerms() {
        if (QV_COUNTRY == Country::Japan) return true;  // asked with the name
        if (QV_COUNTRY == Country::China) return tap("Image_chosen") && tap("Button_YES");
        if (!until([&] { return shows("Node_2"); })) return false;
        for (const char* panel : {"Node_1", "Node_2"}) {
            loop.advance(0.5);
            tapOn(*find(panel)->descendant("CheckBox_yes"));
        }
        return tap("Button_YES2");
    }
    // What the player sees, for whoever has to find out why a step did not come.
    std::string seen() const {
        std::string names;
        if (loop.scene()) list(*loop.scene(), names);
        return names;
    }
    static void list(const Node& node, std::string& names) {
        if (!node.isVisible()) return;
        if (const auto* text = dynamic_cast<const Label*>(&node))
            names += '"' + text->text() + "\" ";
        else if (!node.name().empty())
            names += node.name() + ' ';
        for (const auto& child : node.children()) list(*child, names);
    }

    bool nameRestaurant(const std::string& name) {
        if (!tap("TextField_name")) return false;
        loop.keyboard.receiver()->typed(name);
        if (QV_COUNTRY == Country::Japan && !tap("Image_chosen")) return false;
        return tap("Button_exchange");
    }

    Loop loop;
    Game game;
};

class RoadTest : public testing::TestWithParam<const char*> {
protected:
    RoadTest() { play("Korea"); }
    ~RoadTest() override {
        unsetenv("QV_COUNTRY");
        unsetenv("GAME_SERVICES");
        QV_COUNTRY = Country::Korea;
        settings = Settings();
    }

    void play(const char* edition) {
        setenv("QV_COUNTRY", edition, 1);
        setenv("GAME_SERVICES", ("http://127.0.0.1:" + std::to_string(local.http_port)).c_str(), 1);
    }
    // A player who has been here before, with a name or without.
    void enterMainScene(Client& client) {
        ASSERT_TRUE(client.agreeToTerms());
        ASSERT_TRUE(client.tap("Image_start"));
        ASSERT_TRUE(client.nameRestaurant(restaurant));
        ASSERT_TRUE(client.until([&] { return client.shows("MainScene"); })) << client.seen();
        // The restaurant is built behind a screen that takes every touch.
        ASSERT_TRUE(client.until([&] { return client.shows("Image_loadingbg"); }));
        ASSERT_TRUE(client.until([&] { return !client.shows("Image_loadingbg"); }));
        EXPECT_FALSE(CTTileData->Prop_info.empty());
    }

    LogCapture log;
    LocalServer local;
    TemporaryFolder device;
};

TEST_P(RoadTest, FromAnEmptyFolderToTheMainScreenAndBackWithOneTap) {
    play(GetParam());
    {
        Client first(device.path);
        enterMainScene(first);
    }
    Client second(device.path);
    ASSERT_TRUE(second.tap("Image_start"));
    ASSERT_TRUE(second.until([&] { return second.shows("MainScene"); })) << second.seen();
    EXPECT_EQ(RoleData->player_info.name, restaurant);
}
INSTANTIATE_TEST_SUITE_P(Edition, RoadTest, testing::Values("Korea", "Japan", "China"),
                         [](const auto& edition) { return edition.param; });

TEST_F(RoadTest, EveryFailureLeavesAWayOn) {
    Client client(device.path);
    local.kill();
    ASSERT_TRUE(client.agreeToTerms());
    ASSERT_TRUE(client.until([&] { return client.shows("Button_OK"); })) << "nothing says that there is no connection";
    local.start();
    play("Korea");
    ASSERT_TRUE(client.tap("Button_OK"));

    // The list is there, the server is gone.
    ASSERT_TRUE(client.until([&] { return client.shows("Image_start"); }));
    local.kill();
    ASSERT_TRUE(client.tap("Image_start"));
    ASSERT_TRUE(client.tap("Button_OK")) << "nothing says that the server does not answer";
    EXPECT_TRUE(client.until([&] { return client.shows("Image_start"); }));
}

TEST_F(RoadTest, ARefusedNameMayBeChanged) {
    Player neighbour(local.port);
    neighbour.login("neighbour", "옆집");
    Client client(device.path);
    ASSERT_TRUE(client.agreeToTerms());
    ASSERT_TRUE(client.tap("Image_start"));
    // Letters that a name has no use for are refused at once, the rest is for the server to say.
    for (const char* name : {"", "Tail", "옆집"}) {
        ASSERT_TRUE(client.nameRestaurant(name));
        ASSERT_TRUE(client.tap("Button_OK")) << name;
        client.loop.advance(0.5);
        dynamic_cast<TextField&>(*client.find("TextField_name")).setText("");
    }
    ASSERT_TRUE(client.nameRestaurant("아주아주긴이름의가게"));
    ASSERT_TRUE(client.until([&] { return client.shows("MainScene"); })) << client.seen();
    EXPECT_EQ(RoleData->player_info.name, "아주아주긴이름의");
}

TEST_F(RoadTest, AServerInMaintenanceIsNotEntered) {
    Client client(device.path);
    ASSERT_TRUE(client.agreeToTerms());
    ASSERT_TRUE(client.tap("Button_change"));
    client.tapOn(*client.find("ScrollView_select_server")->descendant("Image_bg"));  // the highest number stands first
    EXPECT_FALSE(client.shows("ScrollView_select_server"));
    ASSERT_TRUE(client.tap("Image_start"));
    ASSERT_TRUE(client.tap("Button_OK"));
    EXPECT_EQ(settings.getInteger("last_server"), 4);
    EXPECT_FALSE(NetEngine->isNetConnected());
    EXPECT_TRUE(client.shows("Image_start"));
}

TEST_F(RoadTest, ASecondLoginSendsTheFirstBackToTheStart) {
    Client client(device.path);
    enterMainScene(client);
    Player elsewhere(local.port);
    wire::CLogin login;
    login.set_user_id(RoleData->user_id);
    login.set_platform(RoleData->platform);
    login.set_server_id(RoleData->server_id);
    EXPECT_EQ(elsewhere.ask<wire::SLogin>(login).player_info().name(), restaurant);
    ASSERT_TRUE(client.tap("Button_OK"));
    EXPECT_TRUE(client.until([&] { return client.shows("Image_start"); }));
    EXPECT_FALSE(RoleData->has_login);
}

}  // namespace
