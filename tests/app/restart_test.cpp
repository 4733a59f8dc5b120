#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/MyApp.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "reward.pb.h"

using namespace engine;

TEST(Game, ARestartLeavesNothingOfTheAccount) {
    const TemporaryFolder device;
    const LogCapture quiet;                               // there are no pictures here
    ::setenv("GAME_SERVICES", "http://127.0.0.1:9/", 1);  // nobody answers there
    {
        Loop loop;
        Game game(loop, {.package = PROJECT_ROOT, .writable = device.path});
        game.loadModules();
        EXPECT_EQ(platform.global("origin_info")["manifest_base"].text(), "http://127.0.0.1:9/update/");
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

// The game starts as after a disk fault: its tables are gone, and the rest is there.
TEST(Game, WhatCantStartIsReportedAndStartsOnceItCan) {
    const TemporaryFolder device, package;
    const LogCapture quiet;
    const std::string shipped = PROJECT_ROOT "/res/", here = package.path + "res/";
    std::filesystem::create_directory(here);
    std::filesystem::create_directory_symlink(shipped + "layouts", here + "layouts");
    {
        Loop loop;
        Game game(loop, {.package = package.path, .writable = device.path});
        game.start();
        const auto button = [&](const char* name) { return dynamic_cast<Button*>(loop.scene()->descendant(name)); };
        ASSERT_TRUE(button("Button_restart"));
        EXPECT_THAT(dynamic_cast<Label&>(*loop.scene()->descendant("Text_bug_N")).text(), testing::HasSubstr(".json"));
        files.write(device.path + "CTdownloaded/CT1/part", "");
        for (const char* name : {"Button_restart", "Button_Clean"}) {
            const Vec2 middle =
                button(name)->toWorld({button(name)->size().width / 2, button(name)->size().height / 2});
            loop.dispatcher.fingerDown(0, middle);
            loop.dispatcher.fingerUp(0);
            if (name == std::string("Button_Clean"))
                std::filesystem::create_directory_symlink(shipped + "data", here + "data");
            loop.step(0.01);
        }
        EXPECT_FALSE(files.exists(device.path + "CTdownloaded/CT1/part"));
        EXPECT_TRUE(MyApp);
        EXPECT_FALSE(loop.scene()->descendant("Button_restart"));
        game.fail(std::runtime_error("a frame"));
        EXPECT_TRUE(button("Button_restart"));
        EXPECT_THROW(game.fail(std::runtime_error("its own")), std::runtime_error);
    }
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

TEST(GameFolders, EachServerElsewhereHasAPartOfTheDataToItself) {
    for (const char* own : {"", "http://127.0.0.1:4711", "http://localhost:8480/", "http://[::1]:1"})
        EXPECT_EQ(folderOfServer(own), "") << own;
    EXPECT_EQ(folderOfServer("https://Game.Example:8443/tails/"), "server@game.example_8443_tails");
    EXPECT_EQ(folderOfServer("https://game.example/"), folderOfServer("https://game.example"));
    EXPECT_NE(folderOfServer("https://localhost.example"), "");
    EXPECT_EQ(folderOfServer("https://../.."), "server@.._..") << "leads nowhere else";
}
