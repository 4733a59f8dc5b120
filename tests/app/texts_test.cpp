#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/Language.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "tests/engine/TemporaryFolder.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// The files that ship, under those that a test writes.
struct TextsTest : testing::Test {
    TextsTest() {
        files = Files(PROJECT_ROOT, folder.path);
        Language.load();
    }
    ~TextsTest() override {
        Language.unload();
        files = Files();
    }

    TemporaryFolder folder;
    LogCapture log;
};

TEST_F(TextsTest, TheTextsAreWhole) {
    EXPECT_THAT(log.lines, ElementsAre());
    EXPECT_EQ(Language->menuui.ct_level_open(8), "식당 레벨 8부터 할 수 있어요.");
    EXPECT_EQ(Language->petui.career[2], "셰프");
    EXPECT_EQ(Language->tipui.tip_nums_type[99], "");
    EXPECT_EQ(Language->furnitureui.attribute_desc.describe(2, -3).substr(0, 12), "편안함 -3");
    EXPECT_EQ(Language->furnitureui.attribute_desc.describe(12, 4), "특별한 힘 4");
}

TEST_F(TextsTest, ASlipInADownloadedTableCostsAWordAndNotTheGame) {
    Value table = *fromJson(files.read("res/data/language.json"));
    table["menuui"].map().erase("not_last");
    table["menuui"]["ct_level_open"] = "now";
    table["guideui"] = {};
    table["odd"] = 1;
    files.addSearchPathInFront(folder.path);
    files.write("res/data/language.json", toJson(table));
    files.forgetFoundPaths();
    Language.load();
    EXPECT_EQ(Language->menuui.not_last, "menuui.not_last");
    EXPECT_EQ(Language->menuui.ct_level_open(8), "now");
    EXPECT_EQ(Language->menuui.not_front, "첫 번째 레시피예요.");
    EXPECT_EQ(log.lines.size(), 4u) << testing::PrintToString(log.lines);
}

}  // namespace
