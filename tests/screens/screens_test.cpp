// Every screen that tools/shot knows, in every edition.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "Complaints.h"
#include "Driver.h"
#include "Screens.h"
#include "Stage.h"
#include "engine/Log.h"
#include "engine/draw/Graphics.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

struct Edition {
    const char* name;
    Size screen;
    Sample::Kind sample;
};
// Sizes and players take turns, so that each is seen without a run of its own.
constexpr Edition editions[] = {
    {"Korea", {1560, 720}, Sample::usual},
    {"Japan", {1200, 800}, Sample::usual},
    {"China", {1200, 900}, Sample::extreme},
};

std::vector<std::string> allScreens() {
    std::vector<std::string> names{"LaunchScene"};
    for (const auto& [name, open] : Screens::all()) names.push_back(name);
    return names;
}

// Texts in which a place for a value has stayed empty.
void collectUnfilled(const Node& node, std::vector<std::string>& found) {
    if (!node.isVisible()) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
        for (const char* place : {"%s", "%d", "{}"}) {
            if (label->text().find(place) != std::string::npos) found.push_back(node.name() + ": " + label->text());
        }
    }
    for (const auto& child : node.children()) collectUnfilled(*child, found);
}

struct EveryScreen : testing::TestWithParam<std::tuple<std::size_t, std::string>>, Driver {
    ~EveryScreen() override { unsetenv("QV_COUNTRY"); }
};

TEST_P(EveryScreen, HasItsWidgetsPicturesAndTexts) {
    const Edition& edition = editions[std::get<0>(GetParam())];
    setenv("QV_COUNTRY", edition.name, 1);
    const LogCapture log;
    Stage stage({.screen = edition.screen, .sample = edition.sample});
    ASSERT_TRUE(stage.show(std::get<1>(GetParam())));  // a missing widget throws
    EXPECT_FALSE(stage.loop.scene()->children().empty()) << "nothing has opened";

    std::vector<std::string> faults;
    for (int look = 0; look < 3; ++look) {
        pass(1);
        collectUnfilled(*stage.loop.scene(), faults);
    }
    graphics().renderer.begin(graphics().window.screen());
    stage.loop.draw(graphics().renderer);
    graphics().renderer.end();
    std::ranges::copy_if(log.lines, std::back_inserter(faults), isComplaint);
    EXPECT_THAT(faults, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Shot, EveryScreen,
                         testing::Combine(testing::Range<std::size_t>(0, std::size(editions)),
                                          testing::ValuesIn(allScreens())),
                         [](const auto& info) {
                             std::string name = std::get<1>(info.param) + '_' + editions[std::get<0>(info.param)].name;
                             std::ranges::replace_if(
                                 name, [](unsigned char c) { return !std::isalnum(c); }, '_');
                             return name;
                         });

}  // namespace
