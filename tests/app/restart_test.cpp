#include <gtest/gtest.h>

#include <cstdlib>

#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Game.h"
#include "app/MyApp.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "reward.pb.h"
#include "tests/engine/TemporaryFolder.h"

using namespace engine;

TEST(Game, ARestartLeavesNothingOfTheAccount) {
    const TemporaryFolder device;
    const LogCapture quiet;                              // there are no pictures here
    ::setenv("GAME_SERVICES", "http://127.0.0.1:9", 1);  // nobody answers there
    {
        Loop loop;
        Game game(loop, {.package = PROJECT_ROOT, .writable = device.path});
        game.loadModules();
        RoleData->player_info.gold = 100;
        wire::PropItemData ticket;
        ticket.set_prop_id(50026);
        ticket.set_num(3);
        PropData->addProp(ticket);
        int late = 0;
        loop.scheduler.after(0.1, [&] { ++late; });

        MyApp->restart();
        EXPECT_EQ(RoleData->player_info.gold, 100) << "whoever asked for it goes on to the end of the frame";
        loop.step(0.01);
        EXPECT_EQ(RoleData->player_info.gold, 0);
        EXPECT_EQ(PropData->getPropNums(50026), 0);
        EXPECT_EQ(MyApp->getCurrentView(), nullptr);
        EXPECT_TRUE(loop.scene());
        loop.advance(0.2);
        EXPECT_EQ(late, 0);
    }
    ::unsetenv("GAME_SERVICES");
    files = Files();
    settings = Settings();
}

TEST(Game, StartsWithoutAnUpdateWhoseTablesAreBroken) {
    const TemporaryFolder device;
    const LogCapture quiet;
    const std::string update = device.path + "CTdownloaded/CT1/";
    for (const char* manifest : {"project.manifest", "version.manifest"})
        files.write(update + manifest, R"({"version": "99.0.0"})");
    files.write(update + "res/data/st_prop.json", "[{");
    files.write(device.path + "CTdownloaded/res/build.json", R"({"origin_info": {"support": "elsewhere"}})");
    {
        Loop loop;
        Game game(loop, {.package = PROJECT_ROOT, .writable = device.path});
        EXPECT_NO_THROW(game.loadModules());
        EXPECT_FALSE(files.exists(update + "project.manifest"));
        EXPECT_NE(platform.global("origin_info")["support"].text(), "elsewhere");
    }
    files = Files();
    settings = Settings();
}
