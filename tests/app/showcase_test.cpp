#include "ClientTest.h"
#include "ShowRestaurant.h"
#include "app/DataCenter/ConfigData.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

// The show scenes with their pictures, under a finger.
struct ShowcaseTest : ClientTest {
    ShowcaseTest() {
        files = Files(PROJECT_ROOT, folder.path);
        auto paths = files.searchPaths();
        paths.insert(paths.end(), {SHOWCASE "/layouts", BUILD_ROOT "/pictures/res"});
        files.setSearchPaths(paths);
        ConfigData->init();
        loop.enterScene(make<ShowRestaurant>());
        step();
        log.lines.clear();
    }
    ~ShowcaseTest() override {
        files = before;
        layouts.forget();
    }

    const Files before = files;
    TemporaryFolder folder;
};

TEST_F(ShowcaseTest, GuestsEatPayAndComeAgain) {
    const std::string gold = text("Text_gold_N");
    pass(90);
    EXPECT_NE(text("Text_gold_N"), gold);
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

TEST_F(ShowcaseTest, TheRecipeBookScrollsAndItsDishesAnswer) {
    tap("Button_menu");
    auto& dishes = find<ScrollView>("ScrollView_dishes");
    const double top = dishes.innerPosition().y;
    drag(dishes, {0, 200});
    EXPECT_GT(dishes.innerPosition().y, top + 150);

    const std::string question = text("Text_question");
    tap("Image_card");
    pass(1);
    EXPECT_NE(text("Text_question"), question);

    // The knob takes the bar along.
    const Node& slider = find("Slider_done");
    const auto along = [&](double share) {
        return slider.toWorld({slider.size().width * share, slider.size().height / 2});
    };
    dragAt(along(0.64), along(0.32));
    EXPECT_EQ(text("Text_done_N"), "32 / 100");

    tap("Button_close");
    pass(1);
    EXPECT_FALSE(loop.scene()->descendant("ScrollView_dishes"));
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

}  // namespace
