// Every screen that tools/shot knows, in every edition.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "Complaints.h"
#include "Driver.h"
#include "Screens.h"
#include "Stage.h"
#include "app/DataCenter/AdornRing.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvExitTip.h"
#include "app/ScreenLayer.h"
#include "app/public/ScreenShape.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/draw/Graphics.h"
#include "engine/text/Catalogue.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// The editions take turns with these views, so that every size and player is tested without extra runs.
struct View {
    Size screen;
    Sample::Kind sample;
};
constexpr View views[] = {{{1560, 720}, Sample::usual}, {{1200, 800}, Sample::usual}, {{1200, 900}, Sample::extreme}};

std::vector<std::string> allScreens() {
    std::vector<std::string> names{"LaunchScene"};
    for (const auto& [name, open] : Screens::all()) names.push_back(name);
    return names;
}

bool hasHangul(std::string_view text) {
    return std::ranges::any_of(text, [](unsigned char lead) { return lead >= 0xEA && lead <= 0xED; });
}

// The names and messages of the sample players, the longest first. They are the same in every edition.
std::vector<std::string> sampleTexts() {
    std::vector<std::string> texts;
    for (const auto& file : std::filesystem::recursive_directory_iterator(PROJECT_ROOT "/tools/source/shot")) {
        if (!file.is_regular_file()) continue;
        std::ifstream source(file.path());
        for (std::string code, text; std::getline(source, code, '"') && std::getline(source, text, '"');) {
            for (std::size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
            if (hasHangul(text)) texts.push_back(text);
        }
    }
    std::ranges::sort(texts, std::greater(), &std::string::size);
    return texts;
}

bool isUntranslated(std::string text) {
    if (translated.language().empty() || !hasHangul(text)) return false;
    static const auto samples = sampleTexts();
    for (const std::string& sample : samples) {
        if (sample.find(text) != sample.npos && text.size() > 12) return false;  // broken into lines or colours
        for (std::size_t at; (at = text.find(sample)) != text.npos;) text.erase(at, sample.size());
    }
    return hasHangul(text);
}

// Texts with a placeholder that has stayed empty, and Korean texts in other editions.
void collectFaultyTexts(const Node& node, std::vector<std::string>& found) {
    if (!node.isVisible()) return;
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
        for (const char* place : {"%s", "%d", "{}"}) {
            if (label->text().find(place) != std::string::npos) found.push_back(node.name() + ": " + label->text());
        }
        if (isUntranslated(label->text())) found.push_back(node.name() + " is Korean: " + label->text());
    }
    for (const auto& child : node.children()) collectFaultyTexts(*child, found);
}

// Buttons that a long phone's camera would cover, whichever way round the phone is held.
void collectCovered(const Node& node, Size screen, std::vector<std::string>& found) {
    if (!node.isVisible()) return;
    if (const auto* button = dynamic_cast<const Button*>(&node); button && button->isTouchEnabled()) {
        constexpr double reach = 200;  // up and down from the middle
        const Vec2 middle = node.toWorld({node.size().width / 2, node.size().height / 2});
        const double fromEdge = std::min(middle.x, screen.width - middle.x);
        if (fromEdge > 0 && fromEdge < cameraRoom(screen) && std::abs(middle.y - screen.height / 2) < reach)
            found.push_back(node.name() + " lies beside the camera");
    }
    for (const auto& child : node.children()) collectCovered(*child, screen, found);
}

// The screens on the node, and the rings of buttons on the map, which close like screens.
std::vector<Weak<Node>> layersOn(Node& node) {
    std::vector<Weak<Node>> layers;
    if (!node.isVisible()) return layers;
    if (dynamic_cast<ScreenLayer*>(&node) || dynamic_cast<MapRing*>(&node)) layers.emplace_back(&node);
    for (const auto& child : node.children())
        for (const auto& layer : layersOn(*child)) layers.push_back(layer);
    return layers;
}

// Screens that Escape doesn't close, by how their names begin. They wait for a decision or for something to end, or
// Escape leads to another part of the same screen.
constexpr std::string_view withoutWayOut[] = {
    "CTGuide",    "LaunchScene",        "LoadingLayer",    "ServerListLayer", "StoryLayer",
    "TermsLayer", "WaitingLayer",       "loginAgreeLayer", "PetSubSkinLayer", "PetSummonLayer/calling",
    "Toolkit",    "Spare/LotteryCards", "Spare/Tips"};

struct EveryScreen : testing::TestWithParam<std::tuple<std::size_t, std::string>>, Driver {
    EveryScreen() { setenv("QV_COUNTRY", editions[std::get<0>(GetParam())].name.data(), 1); }
    ~EveryScreen() override { unsetenv("QV_COUNTRY"); }

    const View& view = views[std::get<0>(GetParam()) % std::size(views)];

    // Shows the screen, or skips the test if the edition doesn't have it. A missing widget throws.
    void show(Stage& stage) {
        try {
            ASSERT_TRUE(stage.show(std::get<1>(GetParam())));
        } catch (const Screens::NotInThisEdition& none) {
            GTEST_SKIP() << none.what();
        }
    }

    // Escape must close the screen or make it ask a question. It must not offer to end the game.
    void expectEscapeToLeave(const std::string& name, Node& scene) {
        if (std::ranges::any_of(withoutWayOut, [&](auto start) { return name.starts_with(start); })) return;
        RoleData->has_login = true;
        Loop::current()->dispatcher.cancelAll();  // the key waits while a finger drags
        pass(4);
        const auto layers = layersOn(scene);
        if (layers.empty()) return;
        pressBack();
        pass(1);
        EXPECT_FALSE(QvExitTip::isShown());
        // A popup that was waiting for the bare main screen may have opened instead.
        const bool left = std::ranges::any_of(layers, [](const auto& layer) { return !layer || !layer->isRunning(); });
        EXPECT_TRUE(left || layersOn(scene).size() != layers.size()) << "Escape has closed nothing: " << seen();
    }
};

TEST_P(EveryScreen, HasItsWidgetsPicturesAndTexts) {
    const LogCapture log;
    Stage stage({.screen = view.screen, .sample = view.sample});
    show(stage);
    if (IsSkipped() || HasFatalFailure()) return;
    EXPECT_FALSE(stage.loop.scene()->children().empty()) << "nothing has opened";

    std::vector<std::string> faults;
    for (int look = 0; look < 3; ++look) {
        pass(1);
        collectFaultyTexts(*stage.loop.scene(), faults);
    }
    collectCovered(*stage.loop.scene(), view.screen, faults);
    graphics().renderer.begin(graphics().window.screen());
    stage.loop.draw(graphics().renderer);
    graphics().renderer.end();
    std::ranges::copy_if(log.lines, std::back_inserter(faults), isComplaint);
    EXPECT_THAT(std::set(faults.begin(), faults.end()), testing::IsEmpty());
    if (std::get<0>(GetParam()) == 0) expectEscapeToLeave(std::get<1>(GetParam()), *stage.loop.scene());
}

void collectTouchable(Node& node, std::vector<Vec2>& middles) {
    if (!node.isVisible()) return;
    if (const auto* widget = dynamic_cast<Widget*>(&node); widget && widget->isTouchEnabled())
        middles.push_back(node.toWorld({node.size().width / 2, node.size().height / 2}));
    for (Node* child : node.inDrawingOrder()) collectTouchable(*child, middles);
}

// The monkey seldom finds some screens: here each gets senseless taps, drags and words, and no server answers.
TEST_P(EveryScreen, BearsFumbling) {
    const LogCapture log;
    Stage stage({.screen = view.screen, .sample = view.sample});
    platform.browser = [](const std::string&) { return true; };
    show(stage);
    if (IsSkipped() || HasFatalFailure()) return;
    stage.loop.dispatcher.cancelAll();
    std::mt19937 dice(unsigned(std::get<0>(GetParam())));
    for (int move = 0; move < 15 && !stage.loop.hasEnded(); ++move) {
        stage.loop.step(0.25), stage.loop.step(0.25);
        std::vector<Vec2> middles{{5, 5}};
        collectTouchable(*stage.loop.scene(), middles);
        const auto inFront = [&] { return middles[middles.size() - 1 - dice() % std::min(middles.size(), 20ul)]; };
        const Vec2 point = inFront();
        dice() % 5 ? tapAt(point) : dragAt(point, inFront());
        if (TextReceiver* field = stage.loop.keyboard.receiver()) field->typed("9 %s 猫");
    }
    std::vector<std::string> faults;
    std::ranges::copy_if(log.lines, std::back_inserter(faults), isComplaint);
    EXPECT_THAT(faults, testing::IsEmpty());
}

// ---- lists and pages ----

void collectLists(Node& node, std::vector<Weak<ScrollView>>& lists) {
    if (!node.isVisible()) return;
    if (auto* list = dynamic_cast<ScrollView*>(&node); list && list->isTouchEnabled()) lists.emplace_back(list);
    for (const auto& child : node.children()) collectLists(*child, lists);
}

void collectHeld(const Node& node, std::vector<std::string>& found) {
    if (const auto* widget = dynamic_cast<const Widget*>(&node); widget && widget->isHeld())
        found.push_back(node.name() + " is held by nobody's finger");
    for (const auto& child : node.children()) collectHeld(*child, found);
}

bool isAtRest(const ScrollView& list) {
    const Vec2 place = list.innerPosition();
    if (const auto* book = dynamic_cast<const PageView*>(&list))
        return std::abs(place.x + book->currentPage() * book->size().width) < 0.5;
    const Size room = list.innerSize(), window = list.size();
    return Rect{window.width - room.width - 0.5, window.height - room.height - 0.5, room.width - window.width + 1,
                room.height - window.height + 1}
        .contains(place);
}

// Whatever fingers, the system and the wheel do to a list while it moves, it comes to rest by itself.
TEST_P(EveryScreen, HasListsThatComeToRest) {
    constexpr int first = 0, second = 1;
    Stage stage({.screen = view.screen});
    show(stage);
    if (IsSkipped() || HasFatalFailure()) return;
    pass(1);
    Dispatcher& touch = stage.loop.dispatcher;
    touch.cancelAll();
    std::vector<Weak<ScrollView>> lists;
    collectLists(*stage.loop.scene(), lists);
    std::erase_if(lists, [](const auto& list) { return !isAtRest(*list); });  // the game itself moves these
    for (const auto& list : lists) {
        for (const double way : {-1, 1}) {
            if (!list) break;
            const Size size = list->size();
            const bool lying = list->getDirection() == ScrollView::Direction::horizontal;
            const Vec2 middle = list->toWorld({size.width / 2, size.height / 2});
            const Vec2 stroke = (lying ? Vec2{size.width, 0} : Vec2{0, size.height}) * (way / 10);
            const auto swipe = [&](int steps) {
                touch.fingerDown(first, middle);
                for (int i = 1; i <= steps; ++i) touch.fingerMoved(first, middle + stroke * i), step();
            };
            swipe(4);
            touch.fingerDown(second, middle);
            touch.fingerUp(first);
            step(), step();
            touch.fingerCancelled(second);
            step(), step();
            swipe(0);  // while it springs back or turns
            step();
            touch.fingerCancelled(first);
            swipe(3);
            touch.wheel(middle, way);
            touch.cancelAll();
            step();
            touch.wheel(middle, way);
        }
    }
    pass(3);
    std::vector<std::string> faults;
    collectHeld(*stage.loop.scene(), faults);
    for (const auto& list : lists) {
        if (list && !isAtRest(*list))
            faults.push_back(
                formatted("{} rests at {}, {}", list->name(), list->innerPosition().x, list->innerPosition().y));
    }
    EXPECT_THAT(faults, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Shot, EveryScreen,
                         testing::Combine(testing::Range<std::size_t>(0, std::size(editions)),
                                          testing::ValuesIn(allScreens())),
                         [](const auto& info) {
                             std::string name = std::get<1>(info.param) + '_';
                             name += editions[std::get<0>(info.param)].name;
                             std::ranges::replace_if(name, [](unsigned char c) { return !std::isalnum(c); }, '_');
                             return name;
                         });

}  // namespace
