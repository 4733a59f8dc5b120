#include "ClientTest.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {

struct MyAppTest : ClientTest {
    explicit MyAppTest(Country country = Country::Korea) : ClientTest(country) {
        files = Files(PROJECT_ROOT, "");
        MyApp->enterScene("HomeScene");
    }
    ~MyAppTest() override { files = Files(); }
};

TEST_F(MyAppTest, TheWayBackLeadsToTheSceneBefore) {
    EXPECT_EQ(MyApp->getCurrentView()->name(), "HomeScene");
    MyApp->enterScene("VisitScene");
    MyApp->enterScene("LaunchScene");             // not one of the game's own scenes
    EXPECT_EQ(MyApp->getCurrentView(), nullptr);  // the visit is over
    MyApp->enterFrontScene();
    EXPECT_EQ(MyApp->getCurrentView()->name(), "HomeScene");
}

TEST_F(MyAppTest, EveryTouchIsMarkedAndReachesOthersUnlessItLiesInTheBars) {
    int reached = 0;
    TouchListener other;
    other.began = [&](const Touch&) { return ++reached > 0; };
    loop.dispatcher.listen(5, other);
    const auto tap = [&](Vec2 at) { loop.dispatcher.fingerDown(0, at), loop.dispatcher.fingerUp(0); };
    tap({600, 400});
    Node* mark = loop.scene()->child("texiao");
    ASSERT_TRUE(mark);
    EXPECT_EQ(mark->position(), (Vec2{600, 400}));
    pass(1.5);
    EXPECT_FALSE(mark->isVisible());
    tap({-20, 400});
    EXPECT_EQ(reached, 1);

    // A second finger in the bars takes nothing from the first.
    bool ended = false;
    TouchListener button;
    button.swallows = true;
    button.began = [](const Touch&) { return true; };
    button.ended = [&](const Touch&) { ended = true; };
    const auto held = loop.dispatcher.listen(4, button);
    loop.dispatcher.fingerDown(0, {600, 400});
    loop.dispatcher.fingerDown(1, {-20, 400});
    loop.dispatcher.fingerUp(0);
    loop.dispatcher.fingerUp(1);
    EXPECT_TRUE(ended);
    loop.dispatcher.remove(held);
    MyApp->show_btnAni_Bol = false;
    tap({100, 100});
    EXPECT_FALSE(mark->isVisible());
    EXPECT_EQ(reached, 2);
}

TEST_F(MyAppTest, TheMarkStaysUnderAFingerThatAListTakesOver) {
    auto list = make<ScrollView>();
    list->setSize(loop.screenSize());
    list->setInnerSize({loop.screenSize().width, 3000});
    loop.scene()->addChild(list);
    loop.dispatcher.fingerDown(0, {600, 400});
    loop.dispatcher.fingerMoved(0, {600, 450});
    const Vec2 scrolled = list->innerPosition();
    loop.dispatcher.fingerMoved(0, {600, 520});
    EXPECT_NE(list->innerPosition().y, scrolled.y);
    EXPECT_EQ(loop.scene()->child("texiao")->position(), (Vec2{600, 520}));
    loop.dispatcher.fingerUp(0);
}

TEST_F(MyAppTest, GoingAwayIsToldOnce) {
    watch(QvEvent::EnterBackground);
    watch(QvEvent::BackToForeground);
    platform.call("BackToForeground");
    platform.call("EnterBackground");
    platform.call("EnterBackground");
    platform.call("BackToForeground");
    EXPECT_THAT(events, testing::ElementsAre("Global.enterBackground", "Global.backToForeground"));
}

struct BackKeyTest : MyAppTest {
    BackKeyTest() : MyAppTest(Country::Japan) { RoleData->player_info.guide = 10000; }
    void open(const std::string& name, bool asks = false) {
        MyApp->pushTopCloseLayer(name, [this, name, asks](MyAppModule::SecondClose second) {
            closed += name;
            answer = second;
            return asks;
        });
    }
    std::string closed;
    MyAppModule::SecondClose answer;
};

TEST_F(BackKeyTest, ClosesTheTopLayerFirst) {
    open("a"), open("b"), open("a");  // a moves to the top
    EXPECT_EQ(MyApp->findLayerIndex("a"), 2);
    platform.call("android_back");
    platform.call("android_back");
    EXPECT_EQ(closed, "ab");
    EXPECT_FALSE(MyApp->isTopClosLayer());
}

TEST_F(BackKeyTest, WaitsForALayerThatAsksThePlayer) {
    open("shop", true);
    MyApp->popTopCloseLayer();
    MyApp->popTopCloseLayer();
    EXPECT_EQ(closed, "shop");
    answer(false);
    EXPECT_TRUE(MyApp->isTopClosLayer());
    MyApp->popTopCloseLayer();
    answer(true);
    EXPECT_EQ(MyApp->findLayerIndex("shop"), 0);
}

}  // namespace
