#include <gmock/gmock.h>
#include <stdlib.h>

#include "FullDisk.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Game.h"
#include "app/HotUpdater/HotFileCheck.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/LayoutMap.h"
#include "app/MyApp.h"
#include "app/public/QvFileUtils.h"
#include "app/texts/LoginTexts.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct HotFilesTest : testing::Test {
    ~HotFilesTest() override {
        files = Files();
        unsetenv("QV_COUNTRY");
    }

    TemporaryFolder device;
    LogCapture log;
    Loop loop;
};

// A restart reads all files again. Nothing that the game had cached of them is left.
TEST_F(HotFilesTest, ARestartTakesNewTextsPicturesAndLayouts) {
    setenv("GAME_SERVICES", "http://127.0.0.1:1", 1);
    Game game(loop, {.package = PROJECT_ROOT, .pictures = BUILD_ROOT "/pictures", .writable = device.path});
    game.loadModules();
    const std::string picture = "UI/LoginUI/own.png", layout = "LoginUIall/LoginUIView_update";
    files.write(device.path + "shipped/" + picture, files.read("UI/LoginUI/cterjiui_anniu04.png"));
    files.addSearchPathInFront(device.path + "shipped");
    const Size before = graphics().textures.frame(picture).size();
    ASSERT_GT(before.width, 0);
    ASSERT_TRUE(layouts.build(layout).root->child("Button_update"));
    const std::string text = Language->updater.title_fail;

    const std::string update = device.path + "CTdownloaded/CT1/";
    files.write(update + "res/" + picture, files.read("UI/LoginUI/ctzdjsui_xuetiao2.png"));
    std::string widgets = files.read(layout + ".xml");
    files.write(update + "res/layouts/" + layout + ".xml", widgets.insert(widgets.rfind("</"), "<Node name='new'/>"));
    std::string texts = files.read("res/data/language.json");
    texts.replace(texts.find(text), text.size(), "new");
    files.write(update + "res/data/language.json", texts);
    for (const char* manifest : {"version.manifest", "project.manifest"})
        files.write(update + manifest, R"({"version": "1000"})");
    EXPECT_EQ(graphics().textures.frame(picture).size(), before);

    MyApp->restart();
    loop.step(0.1);
    EXPECT_NE(graphics().textures.frame(picture).size(), before);
    EXPECT_TRUE(layouts.build(layout).root->child("new"));
    EXPECT_EQ(Language->updater.title_fail, "new");
}

TEST_F(HotFilesTest, ARestartTakesANewCatalogueForTextsTablesAndLayouts) {
    setenv("GAME_SERVICES", "http://127.0.0.1:1", 1);
    setenv("QV_COUNTRY", "Japan", 1);
    Game game(loop, {.package = PROJECT_ROOT, .pictures = BUILD_ROOT "/pictures", .writable = device.path});
    game.loadModules();
    const auto read = [] {
        const LayoutMap box(layouts.build("JapanUI/Node_setting_JP").root);
        return std::vector{Language->updater.title_fail, Language->updater.decompressing,
                           ConfigData->st_pet.at(6001).pet_name, box.text("Text_1").text()};
    };
    EXPECT_THAT(read(), ElementsAre("アップデート失敗", "読み込み中", "ムギ", "オン"));

    const std::string update = device.path + "CTdownloaded/CT1/";
    files.write(update + "res/lang/Japan.po", R"(msgid "업데이트 실패"
msgstr "甲"
msgid "보리"
msgstr "乙"
msgid "오픈"
msgstr "丙")");
    for (const char* manifest : {"version.manifest", "project.manifest"})
        files.write(update + manifest, R"({"version": "1000"})");
    MyApp->restart();
    loop.step(0.1);
    EXPECT_THAT(read(), ElementsAre("甲", "로딩중", "乙", "丙"));
}

TEST_F(HotFilesTest, TablesThatContradictEachOtherArePutAside) {
    setenv("GAME_SERVICES", "http://127.0.0.1:1", 1);
    Game game(loop, {.package = PROJECT_ROOT, .pictures = BUILD_ROOT "/pictures", .writable = device.path});
    const auto changed = [](const std::string& table, const std::string& from, const std::string& to) {
        std::string rows = files.read(PROJECT_ROOT "/res/data/" + table);
        return rows.replace(rows.find(from), from.size(), to);
    };
    const struct {
        std::string table, rows, complaint;
    } cases[] = {
        {"st_menu.json", changed("st_menu.json", "\"prop1\": 8", "\"prop1\": 9"), "no basic main material"},
        {"st_league_rank.json", "[]", "st_league_rank"},
        {"st_head.json", "[]", "players may have it"},
        {"st_res_lv.json", changed("st_res_lv.json", "\"employee_max\": 10", "\"employee_max\": 2000000000"),
         "no such number of places"},
    };
    for (const auto& [table, rows, complaint] : cases) {
        SCOPED_TRACE(table);
        const std::string update = device.path + "CTdownloaded/CT1/";
        files.write(update + "res/data/" + table, rows);
        for (const char* manifest : {"version.manifest", "project.manifest"})
            files.write(update + manifest, "{\"version\": \"1000." + table + "\"}");
        game.loadModules();
        EXPECT_THAT(UpdateFolders::takeNewsOfPutAside(), HasSubstr(complaint));
        EXPECT_THAT(ConfigData->st_league_rank, testing::SizeIs(16));
    }
}

TEST_F(HotFilesTest, WhatIsFetchedAfterTheDiskWasFullStays) {
    Game game(loop, {.package = PROJECT_ROOT, .pictures = BUILD_ROOT "/pictures", .writable = device.path});
    game.loadModules();
    {
        const FullDisk full;
        UpdateFolders::clear();
    }
    const std::string update = device.path + "CTdownloaded/CT1/";
    files.write(update + "res/new", "");
    for (const char* manifest : {"version.manifest", "project.manifest"})
        files.write(update + manifest, R"({"version": "1000"})");
    game.loadModules();
    EXPECT_TRUE(files.exists("new"));
}

TEST_F(HotFilesTest, DigestsAreComparedAFewInEachFrame) {
    files = Files(PROJECT_ROOT, device.path);
    HotFileCheck.load();
    const std::string folder = QvFileUtilsModule::getDownloadPath() + "/";
    files.write(folder + "good", "good");
    files.write(folder + "bad", "bad");
    files.write(device.path + "outside", "good");
    const auto framesFor = [&](Value::List list, std::vector<std::string>& errors) {
        int frames = 0;
        bool done = false;
        HotFileCheck->CheckHotFiles(toJson(list), [&](const auto& error_list) { errors = error_list, done = true; });
        while (!done && ++frames < 10) loop.step(1.0 / 60);
        return frames;
    };
    const auto entry = [](const char* path) { return Value(Value::Map{{"path", path}, {"md5", md5("good")}}); };
    std::vector<std::string> errors;
    const int none = framesFor({}, errors);
    EXPECT_EQ(framesFor(Value::List(10, entry("good")), errors), none + 1);
    EXPECT_EQ(framesFor(Value::List(25, entry("good")), errors), none + 2);
    EXPECT_THAT(errors, IsEmpty());
    framesFor({entry("good"), entry("bad"), entry("missing"), entry("../outside")}, errors);
    EXPECT_THAT(errors, ElementsAre("bad", "missing", "../outside"));
    HotFileCheck.unload();
}

}  // namespace
