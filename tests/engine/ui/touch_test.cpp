#include <gtest/gtest.h>

#include "engine/Platform.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"

namespace engine {
namespace {

constexpr double frame = 1.0 / 60;

struct TouchTest : testing::Test {
    TouchTest() { loop.enterScene(scene); }

    template <class Kind = Widget>
    Ref<Kind> place(Rect rect, const Ref<Node>& parent = nullptr, const char* letter = nullptr) {
        auto widget = make<Kind>();
        widget->setAnchor({0, 0});
        widget->setPosition(rect.x, rect.y);
        widget->setSize({rect.width, rect.height});
        widget->setTouchEnabled(true);
        if (letter) {
            widget->onTouch([this, letter](const TouchEvent& event) {
                constexpr const char* names[] = {"+", "~", "-", "x"};
                log += std::string(letter) + names[event.name];
            });
        }
        (parent ? parent : scene)->addChild(widget);
        return widget;
    }
    // The finger comes down as if after a rest, so that two taps are never a double click.
    void down(Vec2 at, int finger = 0) { touch.clicks.forget(), touch.fingerDown(finger, at); }
    void move(Vec2 to, int finger = 0) { touch.fingerMoved(finger, to); }
    void up(int finger = 0) { touch.fingerUp(finger); }
    void tap(Vec2 at) { down(at), up(); }
    std::string taken() { return std::exchange(log, ""); }

    Loop loop;
    Dispatcher& touch = loop.dispatcher;
    Ref<Node> scene = make<Node>();
    std::string log;
};

TEST_F(TouchTest, ThreeGroupsHearInTheirOrderAndSwallowedFingersStayHiddenBehind) {
    TouchListener effect, drag;
    effect.began = [&](const Touch&) { return log += "1", false; };
    drag.began = [&](const Touch&) { return log += "2", true; };
    drag.ended = [&](const Touch&) { log += "e"; };
    touch.listen(-3, drag);
    touch.listen(-9999, effect);
    MultiTouchListener camera;
    camera.began = [&](const auto& touches) { log += "C" + std::to_string(touches.size()); };
    camera.moved = [&](const auto& touches) { log += "M" + std::to_string(touches.size()); };
    camera.ended = [&](const auto&) { log += "E"; };
    touch.listen(camera);
    auto button = place({0, 0, 100, 100}, nullptr, "b");

    tap({50, 50});
    EXPECT_EQ(taken(), "12b+eb-");
    button->setSwallow(false);
    tap({50, 50});
    EXPECT_EQ(taken(), "12b+C1eb-E");

    // A finger on a swallowing widget is no part of a pinch. The other fingers' moves are reported once a frame.
    button->setSwallow(true);
    down({50, 50}, 0), down({300, 300}, 1), down({400, 300}, 2);
    taken();
    move({50, 90}, 0), move({290, 300}, 1), move({410, 300}, 2);
    EXPECT_EQ(taken(), "b~");
    loop.step(frame);
    EXPECT_EQ(taken(), "M2");
}

TEST_F(TouchTest, TheFrontWidgetTakesTheTouchUnlessItCannot) {
    auto back = place({0, 0, 100, 100}, nullptr, "a");
    auto front = place({0, 0, 100, 100}, nullptr, "b");
    auto parent = front;
    tap({50, 50});
    EXPECT_EQ(taken(), "b+b-");
    front->setOpacity(0);  // still there for the finger
    tap({50, 50});
    EXPECT_EQ(taken(), "b+b-");
    back->setZ(1);
    tap({50, 50});
    EXPECT_EQ(taken(), "a+a-");
    back->setEnabled(false);
    tap({50, 50});
    EXPECT_EQ(taken(), "b+b-");
    front->setVisible(false);
    tap({50, 50});
    EXPECT_EQ(taken(), "");

    auto window = place<Panel>({200, 0, 50, 50});
    window->setTouchEnabled(false);
    window->setClipping(true);
    place({0, 0, 100, 100}, window, "c");
    tap({225, 25}), tap({275, 25});  // the second lies in the part that is cut off
    EXPECT_EQ(taken(), "c+c-");
}

TEST_F(TouchTest, ASmallWidgetCanReachFurtherThanItShows) {
    const auto small = place({100, 100, 20, 20}, nullptr, "s");
    tap({85, 85});
    EXPECT_EQ(taken(), "");
    small->fields.set("reach", 20.0);
    tap({85, 85});
    tap({75, 110});
    EXPECT_EQ(taken(), "s+s-");
}

TEST_F(TouchTest, AHeldWidgetKeepsItsFingerUntilItLeaves) {
    auto ring = place({0, 0, 100, 100}, nullptr, "r");
    down({50, 50});
    move({52, 50});  // a resting finger trembles
    ring->setVisible(false);
    ring->setEnabled(false);
    ring->setPosition(500, 0);
    move({80, 50});
    down({520, 50}, 1);
    up();
    EXPECT_EQ(taken(), "r+r~rx");

    ring->setVisible(true), ring->setEnabled(true);
    down({550, 50}, 2);
    ring->removeFromParent();
    up(2);
    EXPECT_EQ(taken(), "r+rx") << "what began with the touch has to end";
}

TEST_F(TouchTest, WhoeverHasAFingerHearsOfItsEnd) {
    TouchListener single;
    single.began = [](const Touch&) { return true; };
    single.ended = [this](const Touch&) { log += "s"; };
    MultiTouchListener several;
    several.began = [this](const auto&) { log += "+"; };
    several.ended = several.cancelled = [this](const auto&) { log += "m"; };
    const auto pane = place({0, 0, 100, 100});
    pane->setTouchEnabled(false);
    const auto onPane = touch.listen(*pane, single), numbered = touch.listen(1, single);
    const auto camera = touch.listen(several);

    down({50, 50});
    onPane->enabled = numbered->enabled = camera->enabled = false;  // as a screen does when it opens over them
    up();
    EXPECT_EQ(taken(), "+ssm");
    onPane->enabled = numbered->enabled = camera->enabled = true;
    down({50, 50});
    pane->removeFromParent();
    EXPECT_EQ(taken(), "+s");
    touch.wheel({300, 300}, 1);
    EXPECT_EQ(taken(), "") << "the finger comes first";
    touch.cancelAll();
    EXPECT_EQ(taken(), "sm");
}

TEST_F(TouchTest, AHandlerMayEndTheTouchThatItReads) {
    bool endsAtOnce = false;
    const auto cancelAndRead = [this](const Touch& read) {
        touch.cancelAll();
        log += std::to_string(read.finger);
    };
    TouchListener impatient;
    impatient.began = [&](const Touch& read) {
        if (endsAtOnce) cancelAndRead(read);
        return true;
    };
    impatient.moved = cancelAndRead;
    impatient.ended = [this](const Touch&) { log += "e"; };
    touch.listen(1, impatient);
    place({0, 0, 100, 100}, nullptr, "b");

    down({200, 50}, 7), move({250, 50}, 7), up(7);
    EXPECT_EQ(taken(), "e7");
    endsAtOnce = true;
    down({50, 50}, 7), up(7);
    EXPECT_EQ(taken(), "7e");
}

TEST_F(TouchTest, FingersLiftedWhileInputIsOffAreSettledWhenItReturns) {
    place({0, 0, 100, 100}, nullptr, "a");
    place({200, 0, 100, 100}, nullptr, "b");
    down({50, 50}, 0);
    touch.setEnabled(false);
    up(0);
    down({250, 50}, 1);
    EXPECT_EQ(taken(), "a+");
    touch.setEnabled(true);
    EXPECT_EQ(taken(), "ax");
    up(1);
    tap({250, 50});
    EXPECT_EQ(taken(), "b+b-");
}

TEST_F(TouchTest, AReplacedHandlerEndsWithItsRunningCall) {
    auto cell = place({0, 0, 100, 100});
    const auto timer = std::make_shared<int>(1);
    std::weak_ptr<int> held = timer;
    cell->onTouch([this, &cell, held = std::shared_ptr<int>(new int(7))](const TouchEvent&) {
        cell->onTouch(nullptr);
        log += std::to_string(*held);
    });
    tap({50, 50});
    EXPECT_EQ(taken(), "7");
}

TEST_F(TouchTest, ADoubleClickIsOneClickWhereNothingIsCounted) {
    constexpr double first = 50, counter = 250;
    place({0, 0, 100, 100}, nullptr, "a");
    place({200, 0, 100, 100}, nullptr, "b")->countEachTap();
    struct Click {
        double x, rest = 0.2, held = 0.1, way = 0;
    };
    const auto play = [&](const Click& click) {
        loop.advance(click.rest);
        touch.fingerDown(0, {click.x, 50});
        loop.advance(click.held);
        touch.fingerMoved(0, {click.x + click.way, 50});
        touch.fingerUp(0);
    };
    const struct {
        const char* what;
        std::vector<Click> clicks;
        std::string ends;
    } cases[] = {
        {"the second half, a little beside", {{first}, {first + 20}}, "-x"},
        {"two clicks, the second without haste", {{first}, {first, 0.45}}, "--"},
        {"one after the other, as many as may count", {{first}, {first}, {first}, {first}}, "-x-x"},
        {"elsewhere", {{first}, {first + 40}, {first}}, "---"},
        {"a slow finger", {{first, 1, 0.7}, {first}}, "-x"},
        {"a drag after a click", {{first}, {first, 0.2, 0.1, 30}}, "--"},
        {"clicks where a drag has begun and ended", {{first, 1, 0.1, 40}, {first}, {first + 40}}, "---"},
        {"where one counts", {{counter}, {counter}, {counter}}, "---"},
    };
    for (const auto& test : cases) {
        loop.advance(1);
        for (const Click& click : test.clicks) play(click);
        std::string ends = taken();
        std::erase_if(ends, [](char sign) { return sign != '-' && sign != 'x'; });
        EXPECT_EQ(ends, test.ends) << test.what;
    }

    loop.advance(1);
    touch.setEnabled(false);
    play({first});
    touch.setEnabled(true);
    play({first});
    EXPECT_EQ(taken(), "a+ax") << "its first half came too early";
    loop.advance(1);
    play({first});
    loop.step(0.9, 0.9, [&] { touch.fingerDown(0, {first, 50}), touch.fingerUp(0); });
    EXPECT_EQ(taken(), "a+a-a+ax") << "made while the game was building what the first half has opened";
}

TEST_F(TouchTest, TapsThatGoOnWithoutARestAgreeOnce) {
    int agreed = 0;
    const auto button = place({0, 0, 100, 100});
    button->onTouch([&](const TouchEvent& event) {
        if (event.name != TouchEvent::ended) return;
        touch.clicks.meet(button.get());
        agreed += touch.clicks.isMeant();
    });
    const auto tapAfter = [this](double rest, double way = 0, double x = 50) {
        loop.advance(rest);
        touch.fingerDown(0, {x, 50});
        loop.advance(0.1);
        touch.fingerMoved(0, {x + way, 50});
        touch.fingerUp(0);
    };
    for (const double way : {0, 0, 0, 20, 0, 0}) tapAfter(0.1, way);
    EXPECT_EQ(std::exchange(agreed, 0), 1);
    for (int taps = 0; taps < 3; ++taps) tapAfter(0.4);
    EXPECT_EQ(std::exchange(agreed, 0), 3) << "twice a second is no haste";

    touch.clicks.awaitAnswer();
    tapAfter(0.4);
    touch.clicks.answerShown(touch.nextPicture());
    tapAfter(0.2);
    EXPECT_EQ(std::exchange(agreed, 0), 0) << "who still taps when the answer comes hasn't seen it";
    loop.advance(0.4);
    touch.clicks.answerShown(touch.nextPicture());
    tapAfter(0);
    EXPECT_EQ(std::exchange(agreed, 0), 1) << "this one was not for him";

    for (int taps = 0; taps < 3; ++taps) {
        touch.clicks.awaitAnswer();
        loop.advance(0.3);
        touch.clicks.answerShown(touch.nextPicture());
        tapAfter(0.2);
    }
    EXPECT_EQ(std::exchange(agreed, 0), 3) << "who has waited for the answer needs no rest after it";
    touch.clicks.awaitAnswer();
    loop.advance(0.3);
    touch.clicks.answerShown(touch.nextPicture());
    tapAfter(0.05);
    EXPECT_EQ(std::exchange(agreed, 0), 0) << "this one was on its way before anybody had read the answer";
    loop.advance(0.4);
    touch.clicks.meet(nullptr);
    touch.clicks.awaitAnswer();
    loop.advance(0.3);
    touch.clicks.answerShown(touch.nextPicture());
    tapAfter(0.2);
    EXPECT_EQ(std::exchange(agreed, 0), 0) << "another button asked, and this one has come with the answer";
    tapAfter(0.4);
    EXPECT_EQ(std::exchange(agreed, 0), 1);
    touch.clicks.awaitAnswer();
    touch.removeAll();
    tapAfter(0);
    EXPECT_EQ(std::exchange(agreed, 0), 0) << "this one was for what lay there before the restart";
    tapAfter(0.4);
    EXPECT_EQ(std::exchange(agreed, 0), 1) << "nobody answers what was asked before it";

    constexpr double slow = 1.0 / 3;
    for (int taps = 0; taps < 3; ++taps) {
        for (int pictures = 0; pictures < 2; ++pictures) loop.step(slow);
        loop.step(slow, slow, [this] { touch.fingerDown(0, {50, 50}); });
        touch.fingerUp(0);
    }
    EXPECT_EQ(std::exchange(agreed, 0), 3) << "a slow machine shortens no rest";

    loop.advance(1);
    for (const double x : {20, 80, 130, 20}) {
        loop.advance(0.1);
        touch.fingerDown(0, {x, 50});
        touch.fingerUp(0);
    }
    EXPECT_EQ(std::exchange(agreed, 0), 1) << "however far apart two thumbs meet the button, or miss it";

    const auto no = place({200, 0, 100, 100});
    no->onTouch([&](const TouchEvent&) { touch.clicks.meet(no.get()); });
    loop.advance(1);
    for (const double x : {50, 250, 50}) tapAfter(0.3, 0, x);
    EXPECT_EQ(std::exchange(agreed, 0), 2) << "buy, no, buy";

    loop.advance(1);
    tapAfter(0);
    touch.setEnabled(false);
    tapAfter(0.25);
    touch.setEnabled(true);
    tapAfter(0.3);
    EXPECT_EQ(std::exchange(agreed, 0), 1) << "he went on while a dialog opened";

    constexpr double held = 0.12;
    loop.advance(1);
    for (const auto& [building, apart] : {std::pair(0.06, 0.5), {0.3, 0.8}}) {
        for (int taps = 0; taps < 5; ++taps) {
            touch.fingerDown(0, {50, 50});
            loop.step(building), loop.advance(held - building);
            touch.fingerUp(0);
            loop.step(building), loop.advance(apart - std::max(held, building) - building);
        }
    }
    EXPECT_EQ(std::exchange(agreed, 0), 10) << "each tap costs a slow machine a moment";
    loop.advance(1);
    for (int taps = 0; taps < 5; ++taps) {
        touch.fingerDown(0, {50, 50});
        touch.fingerUp(0);
        loop.step(0.4);
    }
    EXPECT_EQ(std::exchange(agreed, 0), 1) << "nobody has rested by the next picture";

    loop.advance(1);
    for (const double x : {50, 150, 50, 50}) tapAfter(0.2, 0, x);
    EXPECT_EQ(std::exchange(agreed, 0), 1) << "a miss between them is no rest";

    loop.advance(1);
    for (int taps = 0; taps < 10; ++taps) {
        const int before = agreed;
        tapAfter(0.26);
        if (agreed == before) continue;
        touch.clicks.awaitAnswer();
        loop.advance(0.05);
        touch.clicks.answerShown(touch.nextPicture());
    }
    EXPECT_EQ(std::exchange(agreed, 0), 3) << "who still taps a second after each answer means the next";
    loop.advance(1);
    for (int taps = 0; taps < 10; ++taps) tapAfter(0.26);
    EXPECT_EQ(std::exchange(agreed, 0), 3) << "he hears again why not, too";

    loop.advance(1);
    place({0, 0, 100, 100})->onTouch([&](const TouchEvent& event) {
        if (event.name != TouchEvent::ended) return;
        touch.clicks.meet(&event.target);
        event.target.removeFromParent();
    });
    for (int taps = 0; taps < 8; ++taps) tapAfter(0.15);
    EXPECT_EQ(std::exchange(agreed, 0), 0) << "in haste he has opened what the button is on";
    tapAfter(0.4);
    EXPECT_EQ(std::exchange(agreed, 0), 1);
}

TEST_F(TouchTest, WhatComesUpByItselfIsSeenBeforeItIsTapped) {
    int taps = 0;
    place({0, 0, 100, 100})->onTouch([&](const TouchEvent& event) { taps += event.name == TouchEvent::ended; });
    touch.letSee(0.5);
    loop.step(0.9, 0.9, [this] { tap({50, 50}); });
    loop.advance(0.3);
    tap({50, 50});
    EXPECT_EQ(taps, 0) << "its first picture took long";
    loop.advance(0.25);
    tap({50, 50});
    EXPECT_EQ(taps, 1);
}

// ---- scroll views ----

struct ScrollTest : TouchTest {
    ScrollTest() {
        list = place<ScrollView>({0, 0, 200, 400});
        list->setInnerSize({200, 1000});
        list->onScroll([&](ScrollEvent event) { events.push_back(event); });
        list->jumpTo(ScrollView::End::top);
    }
    // Drags in steps of ten units, as a finger does.
    void drag(Vec2 from, Vec2 to) {
        down(from);
        const Vec2 way = to - from;
        const int steps = static_cast<int>(way.length() / 10);
        for (int i = 1; i <= steps; ++i) {
            move(from + way * (double(i) / steps));
            loop.step(frame);
        }
    }
    Ref<ScrollView> list;
    std::vector<ScrollEvent> events;
};

TEST_F(ScrollTest, DragsOnCardsScrollTheListUnlessTheCardKeepsTheFinger) {
    auto card = place({0, 700, 200, 100}, list, "c");
    drag({100, 150}, {100, 250});
    EXPECT_EQ(taken(), "c+cx");
    EXPECT_NEAR(list->innerPosition().y, -600 + 90, 11);
    up();
    loop.advance(3);

    list->jumpTo(ScrollView::End::top);
    down({100, 150});
    loop.advance(0.6);
    move({100, 180}), move({100, 190});
    up();
    EXPECT_EQ(taken(), "c+cx") << "a rest alone means nothing";
    loop.advance(3);

    list->jumpTo(ScrollView::End::top);
    down({100, 150});
    card->keepFinger();
    move({100, 180}), move({100, 190});
    up();
    EXPECT_EQ(taken(), "c+c~c~c-");
    EXPECT_EQ(list->innerPosition().y, -600);

    drag({100, 150}, {190, 150});  // across: the list does not go that way
    EXPECT_EQ(taken().substr(0, 4), "c+c~");
}

TEST_F(ScrollTest, ASlowDeviceScrollsAsFarAndTakesNoSwipeForATap) {
    list->setInnerSize({200, 9000});
    place({0, 7800, 200, 1200}, list, "c");
    // The touch screen is sampled all the time, but the game gets the samples frame by frame.
    const auto scrolled = [&](double frameTime) {
        list->jumpTo(ScrollView::End::top);
        constexpr double swipe = 0.4, sample = 1.0 / 120, unitsASecond = 800;
        const double start = list->innerPosition().y;
        double seen = 0;
        down({100, 20});
        for (double now = 0; seen < swipe; now += frameTime) {
            for (; seen < std::min(now, swipe); seen += sample) move({100, 20 + seen * unitsASecond});
            if (seen >= swipe) up();
            loop.step(frameTime);
        }
        for (double rest = 0; rest < 4; rest += frameTime) loop.step(frameTime);
        EXPECT_TRUE(taken().ends_with("cx")) << "taken for a tap";
        return list->innerPosition().y - start;
    };
    const double usual = scrolled(frame);
    EXPECT_GT(usual, 500);
    for (const double slow : {0.1, 0.2, 0.5}) EXPECT_NEAR(scrolled(slow), usual, 0.25 * usual) << slow;
}

TEST_F(ScrollTest, ACardAnswersWhereTheListHasBroughtIt) {
    place({0, 400, 200, 100}, list, "c");
    drag({100, 50}, {100, 350});
    for (int resting = 0; resting < 30; ++resting) move({100, 350}), loop.step(frame);
    up();
    loop.advance(1);
    ASSERT_NEAR(list->innerPosition().y, -300, 25);
    tap({100, 150});
    EXPECT_EQ(taken(), "c+c-");
}

TEST_F(ScrollTest, ContentPulledBeyondAnEdgeComesBack) {
    drag({100, 300}, {100, 100});
    EXPECT_LT(list->innerPosition().y, -650);
    up();
    loop.advance(2);
    EXPECT_EQ(list->innerPosition().y, -600);

    list->setBounce(false);
    drag({100, 300}, {100, 100});
    EXPECT_EQ(list->innerPosition().y, -600);
}

TEST_F(ScrollTest, ResizingKeepsTheTopAndSendsNothing) {
    events.clear();
    list->setInnerSize({200, 1500});
    EXPECT_EQ(list->innerPosition().y, -1100);
    list->setInnerPosition({0, -700});  // 400 down
    events.clear();
    list->setInnerSize({200, 2000});
    EXPECT_EQ(list->innerPosition().y, -1200);
    list->setInnerSize({100, 100});
    EXPECT_EQ(list->innerSize(), (Size{200, 400}));
    EXPECT_TRUE(events.empty());

    // The list's inner area doesn't count as a level of the tree.
    auto row = place({0, 0, 10, 10}, list);
    row->setName("row");
    EXPECT_EQ(scene->descendant("row"), row.get());
    EXPECT_EQ(list->children().size(), 1u);
    list->removeAllChildren();
    EXPECT_EQ(list->innerSize(), (Size{200, 400}));
}

TEST_F(ScrollTest, EventsOfAJumpComeBeforeItReturnsAndTravelAimsAtTheEndAsItLies) {
    events.clear();
    list->jumpTo(ScrollView::End::bottom);
    EXPECT_EQ(events, (std::vector{ScrollEvent::scrolling, ScrollEvent::bottom}));
    list->jumpTo(ScrollView::End::top);
    list->scrollTo(ScrollView::End::bottom, 0.1);
    loop.step(frame);
    list->setInnerSize({200, 1200});
    loop.advance(0.2);
    EXPECT_EQ(list->innerPosition().y, 0);
}

TEST_F(ScrollTest, PagesTurnWithAFlingAndReportOnce) {
    auto book = place<PageView>({300, 0, 200, 400});
    for (int i = 0; i < 3; ++i) book->addPage(make<Widget>());
    int turned = 0;
    book->onTurned([&] {
        ++turned;
        book->turnTo(book->currentPage());  // the page at rest: nothing happens
    });
    drag({480, 100}, {340, 100});
    up();
    loop.step(frame);
    EXPECT_EQ(book->currentPage(), 1);
    loop.advance(1);
    EXPECT_EQ(turned, 1);
    EXPECT_EQ(book->innerPosition().x, -200);
    book->turnTo(7);
    loop.advance(1);
    EXPECT_EQ(book->currentPage(), 1);
    EXPECT_EQ(turned, 1);
}

TEST_F(ScrollTest, WhoeverHadAFingerHearsThatTheListHasTakenIt) {
    const auto listener = [this](std::string letter) {
        TouchListener heard;
        heard.began = [=, this](const Touch&) { return log += letter + "+", true; };
        heard.moved = [=, this](const Touch&) { log += letter + "~"; };
        heard.ended = [=, this](const Touch&) { log += letter + "-"; };
        heard.cancelled = [=, this](const Touch&) { log += letter + "x"; };
        return heard;
    };
    touch.listen(-3, listener("n"));
    const auto pane = place({0, 0, 200, 400});  // in front, without keeping a touch from the list
    pane->setTouchEnabled(false);
    touch.listen(*pane, listener("p"));
    place({0, 700, 200, 100}, list, "c");
    down({100, 150});
    move({100, 180}), move({100, 210});
    up();
    EXPECT_EQ(taken(), "n+p+c+nxpxcx");
}

TEST_F(ScrollTest, WhatMovesByItselfWaitsForTheFingerOnItAndGoesOn) {
    const auto card = place({0, 0, 200, 1000}, list, "c");
    const auto settlesAfterATap = [&] {
        down({100, 200});
        const Vec2 seen = list->innerPosition();
        loop.advance(0.5);
        EXPECT_EQ(list->innerPosition(), seen) << "it stands still under the finger";
        up();
        loop.advance(2);
    };
    drag({100, 300}, {100, 100});
    up();
    loop.step(frame);
    settlesAfterATap();
    EXPECT_EQ(list->innerPosition().y, -600) << "a spring-back";
    list->scrollTo(ScrollView::End::bottom, 0.2);
    loop.advance(0.1);
    settlesAfterATap();
    EXPECT_EQ(list->innerPosition().y, 0) << "on its way to an end";

    auto book = place<PageView>({300, 0, 200, 400});
    for (int i = 0; i < 3; ++i) book->addPage(make<Widget>());
    int turned = 0;
    book->onTurned([&] { ++turned; });
    book->turnTo(1);
    loop.advance(0.1);
    tap({400, 100});
    drag({100, 300}, {100, 200});  // a finger elsewhere holds up nothing
    loop.advance(1);
    EXPECT_EQ(book->innerPosition().x, -200);
    EXPECT_EQ(turned, 1);
}

TEST_F(ScrollTest, ADragThatHasBegunStaysWithItsList) {
    const auto row = place<ScrollView>({0, 600, 200, 100}, list);
    row->setDirection(ScrollView::Direction::horizontal);
    row->setInnerSize({900, 100});
    place({0, 0, 900, 100}, row, "c");
    drag({150, 50}, {90, 50});
    const double top = list->innerPosition().y;
    for (int y = 60; y <= 250; y += 10) move({90, double(y)}), loop.step(frame);
    EXPECT_EQ(list->innerPosition().y, top);
    up();
}

TEST_F(ScrollTest, RowsThatComeDuringADragDoNotFlingTheList) {
    place({0, 0, 200, 1000}, list, "c");
    const auto away = [&](const std::function<void()>& changes) {
        list->jumpTo(ScrollView::End::top);
        drag({100, 100}, {100, 130});
        changes();
        loop.step(frame);
        const double top = list->innerPosition().y + list->innerSize().height;
        up();
        loop.advance(3);
        return std::abs(list->innerPosition().y + list->innerSize().height - top);
    };
    const double usual = away([] {});
    EXPECT_NEAR(away([&] { list->setInnerSize({200, 1800}); }), usual, 30);
    EXPECT_NEAR(away([&] { list->setInnerPosition({0, -700}); }), usual, 30);
}

// ---- controls ----

TEST_F(TouchTest, ACheckBoxTogglesAfterItsHandlerUnlessThatHasChosen) {
    auto box = place<CheckBox>({0, 0, 50, 50});
    std::vector<bool> told;
    box->onSelect([&](bool on) { told.push_back(on); });
    tap({25, 25}), tap({25, 25});
    EXPECT_EQ(told, (std::vector{true, false}));
    box->onTouch([&](const TouchEvent& event) {
        if (event.name == TouchEvent::ended) box->setSelected(true);
    });
    tap({25, 25});
    EXPECT_TRUE(box->isSelected());
    EXPECT_EQ(told.size(), 2u);
}

TEST_F(TouchTest, AFieldTakesTextByCharacters) {
    auto field = place<TextField>({0, 0, 300, 50});
    using Event = TextField::Event;
    std::vector<Event> told;
    field->onEdit([&](Event event) {
        told.push_back(event);
        if (event == Event::inserted && field->text() == "가나다") field->setText("가나");  // no event
    });
    tap({25, 25});
    loop.keyboard.receiver()->typed("가나다");
    loop.keyboard.receiver()->pressed(Key::erase);
    EXPECT_EQ(field->text(), "가");
    field->setLimit(3);
    loop.keyboard.receiver()->typed("bcde");  // the limit counts only after setLimited(true)
    EXPECT_EQ(field->text(), "가bcde");
    field->setLimited(true);
    EXPECT_EQ(field->text(), "가bc");
    loop.keyboard.receiver()->pressed(Key::erase);
    loop.keyboard.receiver()->composing("하");
    EXPECT_EQ(field->text(), "가b하");  // includes the letter that is still being composed
    tap({600, 600});
    EXPECT_FALSE(field->isTyping());
    EXPECT_EQ(field->text(), "가b하");
    EXPECT_EQ(told.front(), Event::attached);
    EXPECT_EQ(told.back(), Event::detached);
}

TEST_F(TouchTest, WithARealKeyboardOneTypesOnWhereNothingLiesInFront) {
    auto other = place<TextField>({0, 100, 300, 50}), field = place<TextField>({0, 0, 300, 50});
    auto notice = place({0, 0, 800, 600});
    for (const char* device : {"linux", "android"}) {
        SCOPED_TRACE(platform.name = device);
        const bool goesOn = !platform.isPhone();
        notice->setVisible(false);
        field->onEnterKey([] {});
        tap({25, 125}), tap({25, 25});
        loop.keyboard.pressed(Key::enter);
        EXPECT_EQ(field->isTyping(), goesOn) << "the next letter may come in the same frame";

        field->onEnterKey([&] { notice->setVisible(true); });
        field->openKeyboard();
        loop.keyboard.pressed(Key::enter);
        loop.step(frame);
        EXPECT_FALSE(field->isTyping());
        notice->setVisible(false);
        loop.step(frame);
        EXPECT_EQ(field->isTyping(), goesOn);

        for (int halves = 0; halves < 2; ++halves) {  // of a double click on a button
            touch.fingerDown(0, {450, 25});
            touch.fingerUp(0);
            loop.step(frame);
            EXPECT_EQ(field->isTyping(), goesOn);
        }
        EXPECT_FALSE(other->isTyping());

        field->removeFromParent();
        scene->addChild(field, -1);
        loop.step(frame);
        EXPECT_FALSE(field->isTyping()) << "a cell may come back for another entry";
    }
    platform = Platform();
}

TEST_F(TouchTest, TypingIntoAFullFieldLeavesTheCaretBehindWhatWasTyped) {
    auto field = place<TextField>({0, 0, 300, 50});
    field->setLimit(3);
    field->setLimited(true);
    tap({25, 25});
    TextReceiver& keys = *loop.keyboard.receiver();
    keys.typed("가나bc");
    keys.pressed(Key::left);
    keys.typed("다");
    keys.composing("라");
    EXPECT_EQ(field->text(), "가나b") << "nothing that stands there makes way";
    keys.composing("");
    keys.pressed(Key::erase);
    keys.typed("다라");
    EXPECT_EQ(field->text(), "가다b");

    for (const auto& [key, left] : {std::pair(Key::end, "가나라"), {Key::erase, "라"}}) {
        field->setText("가나");
        field->selectAll();
        keys.pressed(key);
        keys.typed("라");
        EXPECT_EQ(field->text(), left);
    }
}

TEST_F(TouchTest, KeysTakeAPictureWithAllThatChangesIt) {
    auto field = place<TextField>({0, 0, 300, 50});
    field->openKeyboard();
    field->typed("a❤️👍🏽b");
    field->pressed(Key::left);
    field->pressed(Key::erase);
    EXPECT_EQ(field->text(), "a❤️b");
    field->pressed(Key::left);
    field->pressed(Key::deleteForward);
    EXPECT_EQ(field->text(), "ab");
}

// Enters each key: text after ~ is being composed, text after = is pasted, and < moves the caret to the front.
void enter(Keyboard& keyboard, const std::vector<std::string>& keys) {
    for (const std::string& key : keys) {
        const std::string rest = key.substr(1);
        if (key[0] == '~')
            keyboard.composing(rest);
        else if (key[0] == '=')
            dynamic_cast<TextField&>(*keyboard.receiver()).paste(rest);
        else if (key[0] == '<')
            keyboard.receiver()->pressed(Key::home);
        else
            keyboard.typed(key);
    }
}

TEST_F(TouchTest, TextStandsInTheOrderOfItsKeysHoweverLateASyllableComes) {
    auto field = place<TextField>({0, 0, 300, 50});
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{"~ㅎ", "~하", "하", "~", "1"}, "하1"},
        {{"~하", "1", "2", "~", "하"}, "하12"},
        {{"~하", "1", "하", "~", "~하", "하"}, "하1하"},
        {{"~한", "하", "~나", "나", "~"}, "하나"},
        {{"~하", "=나비", "하"}, "하나비"},
        {{"~하", "<", "하", "b"}, "b하"},
        {{"~nihao", "你好"}, "你好"},
        {{"~にほんごをべんきょうする", "日本語を勉強する"}, "日本語を勉強する"},
    };
    for (const auto& [keys, text] : cases) {
        field->setText("");
        field->openKeyboard();
        enter(loop.keyboard, keys);
        EXPECT_EQ(field->text(), text);
        field->closeKeyboard();
    }
}

// Some input methods hand over what they were composing as soon as the next field is open, others never do.
TEST_F(TouchTest, WhatWasBeingComposedStaysInItsField) {
    auto name = place<TextField>({0, 0, 300, 50}), line = place<TextField>({0, 100, 300, 50});
    name->setLimit(8);
    name->setLimited(true);
    struct Case {
        std::vector<std::string> keys, later;
        const char *named, *said;
    };
    const Case cases[] = {
        {{"점심가", "~게"}, {"~", "게", "~", "~네", "네"}, "점심가게", "네"},
        {{"점심가", "~게"}, {"~ㄱ", "~게", "게"}, "점심가게", "게"},
        {{"~ni"}, {"~", "n", "i"}, "ni", "ni"},
        {{"~にほんごをべんきょうします"}, {"~", "にほんごをべんきょう", "します"}, "にほんごをべんき", ""},
        {{"맛있는점심가게집", "~게"}, {"~", "게"}, "맛있는점심가게집", ""},
    };
    for (const auto& [keys, later, named, said] : cases) {
        name->setText(""), line->setText("");
        tap({25, 25});
        enter(loop.keyboard, keys);
        tap({25, 125});
        enter(loop.keyboard, later);
        EXPECT_EQ(name->text(), named);
        EXPECT_EQ(line->text(), said);
    }

    tap({25, 25});
    enter(loop.keyboard, {"~すし"});
    name->setText("山のおやつ亭");  // as the button does that rolls a name
    enter(loop.keyboard, {"~", "すし"});
    EXPECT_EQ(name->text(), "山のおやつ亭");
}

}  // namespace
}  // namespace engine
