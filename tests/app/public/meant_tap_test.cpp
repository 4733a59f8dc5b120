// A finger that taps again at once, while what lies under it changes.
#include "ClientTest.h"
#include "app/public/MeantTap.h"
#include "engine/ui/Panel.h"

using namespace engine;

namespace {

struct MeantTaps : ClientTest {
    MeantTaps() {
        loop.enterScene(scene);
        for (const auto& panel : {first, second, screen}) {
            panel->setSize({100, 100});
            panel->setTouchEnabled(true);
            scene->addChild(panel);
        }
    }
    // Of 'a' and 'b', at their price, or of neither while something else covers them.
    void tapOn(char button, int price) {
        first->setVisible(button == 'a');
        second->setVisible(button == 'b');
        screen->setVisible(button == '-');
        for (const auto& [panel, name] : {std::pair(first, 'a'), std::pair(second, 'b')})
            onMeantTap(*panel, [this, name, price] { bought += name + std::to_string(price); }, price);
        tapAt({50, 50});
    }

    Ref<Node> scene = make<Node>();
    Ref<Panel> first = make<Panel>(), second = make<Panel>(), screen = make<Panel>();
    std::string bought;
};

TEST_F(MeantTaps, BuyWhatWasThereWhenTheFingerFirstCameDown) {
    struct Tap {
        char button;
        int price = 1;
        double rest = 0.2;  // before it
    };
    const struct {
        const char* what;
        std::vector<Tap> taps;
        std::string bought;
    } cases[] = {
        {"each tap runs", {{'a'}, {'a'}, {'a'}}, "a1a1a1"},
        {"a price that rises with each purchase", {{'a'}, {'a', 2}, {'a', 2}, {'a', 2, 0.5}}, "a1a2"},
        {"another button, or the next row", {{'a'}, {'b'}, {'b', 1, 0.5}, {'b'}}, "a1b1b1"},
        {"a screen that opened or closed", {{'-'}, {'b'}, {'b', 1, 0.5}}, "b1"},
        {"a refusal after a wait that took a tap", {{'a'}, {'-'}, {'a'}}, "a1a1"},
        {"a purchase after a wait that took a tap", {{'a'}, {'-'}, {'a', 2}}, "a1"},
    };
    for (const auto& test : cases) {
        bought.clear();
        pass(1);
        for (const Tap& tap : test.taps) {
            pass(tap.rest);
            tapOn(tap.button, tap.price);
        }
        EXPECT_EQ(bought, test.bought) << test.what;
    }

    bought.clear();
    second->setPosition(200, 0);
    tapOn('a', 1);
    second->setVisible(true);
    tapAt({250, 50});
    EXPECT_EQ(bought, "a1b1") << "it has stood there all the time";
}

}  // namespace
