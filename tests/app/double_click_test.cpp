// Many click everything twice. That ends where a click does.
#include "Editions.h"
#include "Played.h"
#include "app/DataCenter/DyPersent.h"
#include "app/public/Announcements.h"
#include "app/public/WayOut.h"
#include "app/texts/ProfileTexts.h"
#include "app/texts/ShopTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Widget.h"
#include "friend.pb.h"
#include "server/mails.h"
#include "server/neighbours.h"
#include "server/rewards.h"
#include "server/world.h"

using namespace engine;
using namespace testing;

namespace {

struct DoubleClicks : Played, WithParamInterface<Country> {
    DoubleClicks() : Played({.edition = GetParam()}) {}

    void click(Vec2 place, int times = 1) {
        for (; times > 0; --times) holdAt(place, frame), pass(0.1);
        pass(1);
        settle();
        ASSERT_TRUE(playUntil([this] { return !buttons().empty(); }));
    }
    // The buttons that a finger reaches, by name: they tell which screen is in front, and how it stands.
    std::map<std::string, Vec2> buttons(bool (*isMeant)(const Node&) = [](const Node&) { return true; }) const {
        std::map<std::string, Vec2> found;
        const auto collect = [&](const auto& self, Node& node) -> void {
            if (!node.isVisible()) return;
            if (node.name().starts_with("Button_") && isMeant(node) && canTap(node))
                found.emplace(node.name(), middleOf(node));
            for (const auto& child : node.children()) self(self, *child);
        };
        collect(collect, *Loop::current()->scene());
        return found;
    }
    std::vector<std::string> view() const {
        std::vector<std::string> names;
        for (const auto& [name, place] : buttons()) names.push_back(name);
        return names;
    }
    // To the main screen, with the row of features out, and turned to its back or not.
    void goHome(bool turned) {
        for (int tries = 0; tries < 5 && !canTap("Button_set"); ++tries) {
            const auto ways = buttons(isWayOut);
            click(canTap("Button_YES") ? middleOf("Button_YES") : ways.empty() ? Vec2{1, 1} : ways.begin()->second);
        }
        if (!canTap("Button_more")) tap("Button_manadge"), pass(1);
        if (canTap("Button_guanggao") != turned) tap("Button_more"), pass(1);
    }
};
INSTANTIATE_TEST_SUITE_P(Edition, DoubleClicks, ValuesIn(eachEdition()));

TEST_P(DoubleClicks, EndWhereAClickDoes) {
    click(middleOf("Button_rank"));              // greets whoever comes for the first time
    std::set<std::string> known{"Button_down"};  // takes all others away
    for (const bool turned : {false, true}) {
        goHome(turned);
        for (const auto& [name, button] : buttons()) {
            if (!known.insert(name).second) continue;
            std::vector<std::string> opened, left;
            Vec2 cross = button;
            for (const int times : {1, 2}) {
                click(button, times);
                if (times == 1) opened = view();
                EXPECT_EQ(view(), opened) << name;
                if (const auto ways = buttons(isWayOut); times == 1 && !ways.empty()) cross = ways.begin()->second;
                click(cross, times);
                if (times == 1) left = view();
                EXPECT_EQ(view(), left) << "the way out behind " << name;
                goHome(turned);
            }
        }
    }
    EXPECT_GT(known.size(), 20u);
}

}  // namespace
