#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/scene/TileMap.h"

namespace engine {
namespace {

constexpr double frame = 1.0 / 60;

struct SceneTest : testing::Test {
    SceneTest() { loop.enterScene(scene); }
    Ref<Node> add(const char* name, Node* parent = nullptr) {
        auto node = make<Node>();
        node->setName(name);
        (parent ? *parent : *scene).addChild(node);
        return node;
    }

    Loop loop;
    Ref<Node> scene = make<Node>();
};

// ---- the tree ----

TEST_F(SceneTest, AHandlerRemovesItsOwnScreenAndGoesOn) {
    std::string log;
    Weak<Node> screen;
    {
        auto node = add("screen");
        screen = node;
        node->after(0.01, [&, raw = node.get()] {
            raw->removeFromParent();
            log += screen ? "held " : "gone ";
            log += raw->name();  // the memory lives to the end of the frame
        });
        node->every(0.01, [&] { log += " again"; });
        node->run(forever(sequence(delay(0.01), call([&] { log += " action"; }))));
    }
    loop.advance(0.05);
    EXPECT_EQ(log, "gone screen");
}

TEST_F(SceneTest, WhatARemovedParentHeldIsGoneToo) {
    auto parent = add("parent");
    Weak<Node> lost = add("lost", parent.get());
    const Ref<Node> kept = add("kept", parent.get());
    Weak<Node> stillThere = kept;
    scene->removeAllChildren();
    parent = nullptr;
    EXPECT_FALSE(lost);
    EXPECT_TRUE(stillThere);
    loop.step(frame);
    EXPECT_EQ(stillThere->parent(), nullptr);
}

TEST_F(SceneTest, NoticesRunFromParentToChildAndSurviveChanges) {
    std::string log;
    auto parent = make<Node>(), child = make<Node>();
    parent->addChild(child);
    parent->whenEntered([&] { log += "P"; });
    child->whenEntered([&] { log += "c"; });
    parent->whenShown([&] { log += "S"; });
    parent->whenLeft([&] {
        log += "L";
        add("goodbye");  // into the scene that runs by now
    });
    child->whenLeft([&] { log += "l"; });
    EXPECT_EQ(log, "");
    scene->addChild(parent);
    EXPECT_EQ(log, "PcS");

    const Ref<Node> old = scene;
    scene = make<Node>();
    loop.enterScene(scene);
    EXPECT_EQ(log, "PcSLl");
    EXPECT_TRUE(scene->child("goodbye")->isRunning());

    // A screen may close itself before its caller adds it.
    auto hasty = make<Node>();
    hasty->removeSelf();
    scene->addChild(hasty);
    EXPECT_EQ(hasty->parent(), nullptr);
}

TEST_F(SceneTest, AMovedNodeKeepsItsEffects) {
    auto node = add("cell");
    auto list = add("list");
    int ticks = 0, left = 0;
    node->every(frame, [&] { ++ticks; });
    node->run(moveTo(1, {60, 0}));
    node->whenLeft([&] { ++left; });
    loop.advance(0.5);
    node->changeParent(*list);
    EXPECT_EQ(left, 1);
    loop.advance(0.6);
    EXPECT_EQ(node->position(), (Vec2{60, 0}));
    EXPECT_GT(ticks, 60);
}

TEST_F(SceneTest, LookupsFollowTheOrderOfAddingAndDrawingFollowsZ) {
    auto late = add("twin"), early = add("twin");
    auto deep = add("deep", late.get());
    late->setZ(999933333);
    early->setZ(999933332);
    EXPECT_EQ(scene->child("twin"), late);
    EXPECT_EQ(scene->inDrawingOrder(), (std::vector<Node*>{early.get(), late.get()}));
    EXPECT_EQ(scene->descendant("deep"), deep);
    add("deep", add("shallow").get());
    EXPECT_EQ(scene->descendant("deep"), deep);
}

TEST_F(SceneTest, PointsMapThroughMirroredAndZoomedParents) {
    auto zoomed = add("zoomed");
    zoomed->setPosition(600, 400);
    zoomed->setScale(0.5);
    auto mirrored = add("mirrored", zoomed.get());
    mirrored->setSize({100, 40});
    mirrored->setAnchor({0.5, 0.5});
    mirrored->setScale(-1, 1);
    mirrored->setPosition(10, 20);
    const Vec2 corner = mirrored->toWorld({0, 0});
    EXPECT_NEAR(corner.x, 600 + 0.5 * 60, 1e-9);
    EXPECT_NEAR(corner.y, 400, 1e-9);
    const Vec2 back = mirrored->fromWorld(corner);
    EXPECT_NEAR(back.x, 0, 1e-9);

    auto turned = add("turned");
    turned->setRotation(90);  // clockwise
    EXPECT_NEAR(turned->toWorld({1, 0}).y, -1, 1e-9);
    turned->setRotation(0);
    turned->setSkew({0, 180});
    EXPECT_NEAR(turned->toWorld({1, 1}).x, -1, 1e-9);
    EXPECT_NEAR(turned->toWorld({1, 1}).y, 1, 1e-9);
}

// ---- actions ----

TEST_F(SceneTest, AnActionNeverStepsInsideTheCallThatStartsIt) {
    auto panel = add("panel");
    panel->run(hide());
    EXPECT_TRUE(panel->isVisible());
    loop.step(frame);
    EXPECT_FALSE(panel->isVisible());
}

TEST_F(SceneTest, ChainedMovesLoseNoFrame) {
    auto walker = add("walker");
    int tiles = 0;
    std::function<void()> next = [&] {
        if (++tiles <= 3) walker->run(sequence(moveBy(5 * frame, {5, 0}), call(next)));
    };
    next();
    loop.step(frame);  // the first step counts no time
    for (int i = 1; i <= 15; ++i) {
        loop.step(frame);
        EXPECT_NEAR(walker->position().x, i, 1e-6);
    }
}

TEST_F(SceneTest, ASlowFrameNeitherSwallowsAnEffectNorLosesTime) {
    auto popup = add("popup");
    popup->setScale(0);
    popup->run(scaleTo(0.3, 1));
    loop.step(frame);
    loop.step(0.9);  // the popup took that long to build
    EXPECT_LT(popup->scale().x, 0.2);

    std::string typed;
    popup->run(times(10, sequence(delay(0.01), call([&] { typed += 'a' + typed.size(); }))));
    loop.step(frame);
    loop.step(1.0 / 30);
    EXPECT_EQ(typed, "abc");
    loop.step(1);
    EXPECT_EQ(typed, "abcdefghij");
}

TEST_F(SceneTest, StoppedActionsGoNoFurtherAndReportIt) {
    auto node = add("node");
    int after = 0, cutShort = 0;
    node->run(sequence(call([&] { node->stopAllActions(); }), call([&] { ++after; })), [&] { ++cutShort; });
    loop.step(frame);
    EXPECT_EQ(after, 0);
    EXPECT_EQ(cutShort, 1);

    node->run(forever(call([&] { ++after; })));  // runs once in each frame, and doesn't hang the program
    loop.step(frame);
    loop.step(frame);
    EXPECT_EQ(after, 2);
    node->run(delay(1), [&] { ++cutShort; });
    scene->removeAllChildren();
    EXPECT_EQ(cutShort, 2);
}

// ---- timers ----

TEST_F(SceneTest, TimersNeitherDriftNorBurst) {
    int ticks = 0, fast = 0;
    loop.scheduler.every(1.5, [&] { ++ticks; });
    loop.scheduler.every(0.001, [&] { ++fast; });
    for (int i = 0; i < 89; ++i) loop.step(frame);
    EXPECT_EQ(ticks, 0);
    loop.step(frame);
    EXPECT_EQ(ticks, 1);
    for (int i = 0; i < 39 * 90; ++i) loop.step(frame);
    EXPECT_EQ(ticks, 40);
    EXPECT_EQ(fast, 3600);
    loop.step(1);
    EXPECT_EQ(fast, 3601);
}

TEST_F(SceneTest, TimersCanBeCancelledAndBegunInsideTheirCalls) {
    std::string log;
    Scheduler::Handle first = 0, second = 0;
    first = loop.scheduler.every(frame, [&] {
        log += "1";
        loop.scheduler.cancel(first);
        loop.scheduler.cancel(second);
        loop.scheduler.after(0, [&] { log += "3"; });
    });
    second = loop.scheduler.after(frame, [&] { log += "2"; });
    loop.step(frame);
    EXPECT_EQ(log, "1");
    loop.step(frame);
    EXPECT_EQ(log, "13");
    loop.scheduler.cancel(first);  // long gone
    EXPECT_FALSE(loop.scheduler.runs(first));
}

TEST_F(SceneTest, TimersOfMinutesCountTimeAsleepAndShortOnesDoNot) {
    int daily = 0, blinked = 0;
    loop.scheduler.after(3600, [&] { ++daily; });
    loop.scheduler.after(30, [&] { ++blinked; });
    loop.step(frame, 3600);
    EXPECT_EQ(daily, 1);
    EXPECT_EQ(blinked, 0);
}

// ---- maps ----

TEST_F(SceneTest, EveryCellOfTheFloorHasItsSprite) {
    const Files before = std::exchange(files, Files(PROJECT_ROOT, testing::TempDir()));
    LogCapture log;
    const auto map = TileMap::load("TileMaps/TileMap.tmx");
    ASSERT_TRUE(map);
    const TileMap::Layer* floor = map->layer("floorLayer");
    EXPECT_EQ(floor->children().size(), 25u * 25u);
    EXPECT_EQ(floor->spriteAt(1, 1)->position(), (Vec2{960, 920}));
    EXPECT_EQ(floor->spriteAt(2, 1)->position(), (Vec2{1000, 900}));
    EXPECT_EQ(floor->spriteAt(24, 0)->position(), (Vec2{1920, 480}));
    EXPECT_EQ(floor->spriteAt(25, 0), nullptr);
    EXPECT_FALSE(TileMap::load("TileMaps/none.tmx"));
    files = before;
}

TEST_F(SceneTest, AnErrorInACallbackDoesNotStopTheLoop) {
    LogCapture log;
    int ran = 0;
    loop.scheduler.after(0, [] { throw std::runtime_error("no such pet"); });
    loop.scheduler.after(0, [&] { ++ran; });
    loop.step(frame);
    EXPECT_EQ(ran, 1);
    ASSERT_EQ(log.lines.size(), 1u);
    EXPECT_EQ(log.lines[0], "error in a timer: no such pet");
}

}  // namespace
}  // namespace engine
