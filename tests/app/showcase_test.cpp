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

    void wait(double seconds) {
        for (double end = elapsed + seconds; elapsed < end;) step();
    }
    Node& find(std::string_view name) {
        Node* node = loop.scene()->descendant(name);
        if (!node || !node->isShown()) throw std::runtime_error(std::string(name) + " is not shown");
        return *node;
    }
    std::string text(std::string_view name) { return dynamic_cast<Label&>(find(name)).text(); }
    static Vec2 middleOf(const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); }
    void drag(Vec2 from, Vec2 way) {
        loop.dispatcher.fingerDown(0, from);
        for (int i = 1; i <= 10; ++i) {
            step();
            loop.dispatcher.fingerMoved(0, from + way * (i / 10.0));
        }
        loop.dispatcher.fingerUp(0);
        wait(1);
    }
    void tap(std::string_view name) { drag(middleOf(find(name)), {}); }

    const Files before = files;
    TemporaryFolder folder;
};

TEST_F(ShowcaseTest, GuestsEatPayAndComeAgain) {
    const std::string gold = text("Text_gold_N");
    wait(90);
    EXPECT_NE(text("Text_gold_N"), gold);
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

TEST_F(ShowcaseTest, TheRecipeBookScrollsAndItsDishesAnswer) {
    tap("Button_menu");
    auto& dishes = dynamic_cast<ScrollView&>(find("ScrollView_dishes"));
    const double top = dishes.innerPosition().y;
    drag(middleOf(dishes), {0, 200});
    EXPECT_GT(dishes.innerPosition().y, top + 150);

    const std::string question = text("Text_question");
    tap("Image_card");
    EXPECT_NE(text("Text_question"), question);

    // The knob takes the bar along.
    const Node& slider = find("Slider_done");
    drag(slider.toWorld({slider.size().width * 0.64, slider.size().height / 2}), {slider.size().width * -0.32, 0});
    EXPECT_EQ(text("Text_done_N"), "32 / 100");

    tap("Button_close");
    EXPECT_FALSE(loop.scene()->descendant("ScrollView_dishes"));
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

}  // namespace
