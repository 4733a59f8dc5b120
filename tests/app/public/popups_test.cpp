#include <cmath>
#include <filesystem>
#include <set>

#include "ClientTest.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Define.h"
#include "app/PayUI/ImageAlert.h"
#include "app/net/CFightData.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/story/LineMissionTip.h"
#include "app/texts/MarketTexts.h"
#include "app/texts/ProfileTexts.h"
#include "engine/Random.h"
#include "engine/files/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "error_message.pb.h"
#include "mail.pb.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// The popups themselves, on an empty scene, operated by touch.
struct PopupTest : ClientTest {
    PopupTest() {
        files = Files(PROJECT_ROOT, std::filesystem::temp_directory_path().string());
        Alert.load();
        MoveMessage.load();
        RewardTip.load();
        enterScene();
    }
    ~PopupTest() override { files = Files(); }

    void enterScene() { loop.enterScene(make<Node>()); }

    // Lets as much time pass as a dialog takes to open or to close.
    void settle() {
        for (int frame = 0; frame < 45; ++frame) step();
    }
    void choose(const Target& button) {
        tap(button);
        settle();
    }
};

// ---- dialogs ----

TEST_F(PopupTest, OneDialogStandsAtATime) {
    std::vector<std::string> answers;
    const auto note = [&](const char* name) {
        return [&, name](bool yes) { answers.push_back(name + std::string(yes ? " yes" : " no")); };
    };
    Alert->show("first", AlertModule::TYPE_YES_NO, [&](bool yes) {
        note("first")(yes);
        Alert->show("follows", AlertModule::TYPE_OK, note("follows"));
    });
    Alert->show("dropped", AlertModule::TYPE_OK, note("dropped"));
    settle();
    EXPECT_THAT(texts("Text_msg"), ElementsAre("first"));
    EXPECT_FALSE(shows("Button_OK"));
    EXPECT_FALSE(MyApp->isFinshClose);
    choose("Button_NO");
    EXPECT_THAT(texts("Text_msg"), ElementsAre("follows"));
    choose("Button_OK");
    EXPECT_THAT(texts("Text_msg"), ElementsAre());
    EXPECT_TRUE(MyApp->isFinshClose);
    EXPECT_THAT(answers, ElementsAre("first no", "follows yes"));
}

TEST_F(PopupTest, TheDogBeamsAtGoodNewsOnly) {
    const auto face = [this] { return find<Image>("Image_dog").path(); };
    Alert->showGoodNews("You have won!");
    settle();
    const std::string beaming = face();
    choose("Button_OK");
    Alert->show("The download has failed. Once more?", AlertModule::TYPE_YES_NO);
    EXPECT_NE(face(), beaming);
}

TEST_F(PopupTest, ADialogThatRestartsTheGameIsNeverLost) {
    Alert->show("first");
    settle();
    CFightData.battle_log_buf.clear();
    CFightData.note("> ", "CBuyMall");
    ErrMessage->show(wire::NOT_SYNCHRONOUS);
    EXPECT_EQ(log.lines.back(), "78DAB35370762AADF44DCCC9E1020013940362");
    EXPECT_EQ(texts("Text_msg").size(), 1u);
    choose("Button_OK");
    EXPECT_EQ(texts("Text_msg").size(), 1u);  // the second dialog, which had to wait
    enterScene();
    settle();
    EXPECT_EQ(texts("Text_msg").size(), 1u);  // still there, as nobody has answered it
    EXPECT_EQ(restarts, 0);
    choose("Button_OK");
    EXPECT_EQ(restarts, 1);

    ErrMessage->show(wire::GUILD_NOT_EXIST);
    EXPECT_THAT(texts("Text_msg"), ElementsAre());
    ErrMessage->show(99999);
    EXPECT_THAT(texts("Text_msg"), ElementsAre("99999"));
}

TEST_F(PopupTest, QuestionsAboutCurrenciesLieOverEachOther) {
    std::vector<std::string> answers;
    const auto ask = [&](ImageAlert::Type type, const char* name) {
        ImageAlert::show(type,
                         [&answers, name](bool yes) { answers.push_back(name + std::string(yes ? " yes" : " no")); });
    };
    ask(ImageAlert::Type_Gold, "gold");
    ask(ImageAlert::Type_Diamond, "diamond");
    settle();
    choose("Button_N");
    choose("Button_Y");
    EXPECT_THAT(answers, ElementsAre("diamond no", "gold yes"));
    EXPECT_TRUE(loop.scene()->children().empty());
}

// ---- toasts ----

TEST_F(PopupTest, ToastsFlyThroughAndHoldTheirText) {
    MoveMessage->show("short");
    MoveMessage->show(std::string(200, 'w'));
    loop.advance(0.4);
    EXPECT_EQ(loop.scene()->children().front()->position().y, loop.screenSize().height / 2);
    for (const auto& toast : loop.scene()->children()) {
        const Size strip = toast->child("Image_baseMap_01")->size(), text = toast->child("Text_tip_M")->size();
        EXPECT_GT(strip.width, text.width);
        EXPECT_GT(strip.height, text.height);
    }
    EXPECT_THAT(texts("Text_tip_M"), testing::SizeIs(2));
    loop.advance(1.3);
    EXPECT_THAT(texts("Text_tip_M"), ElementsAre(std::string(200, 'w'))) << "more lines take longer to read";
    loop.advance(10);
    EXPECT_THAT(texts("Text_tip_M"), ElementsAre());

    MoveMessage->show("cleaned");
    MoveMessage->clean();
    EXPECT_THAT(texts("Text_tip_M"), ElementsAre());
}

TEST_F(PopupTest, AToastIsReadAfterTheDialogThatStands) {
    Alert->show("Sure?");
    settle();
    MoveMessage->show("The host has left.");
    loop.advance(5);
    EXPECT_THAT(texts("Text_tip_M"), ElementsAre());
    choose("Button_OK");
    EXPECT_THAT(texts("Text_tip_M"), ElementsAre("The host has left."));
}

// ---- rewards ----

struct RewardTest : PopupTest {
    RewardTest() { ConfigData->init(); }

    void reward(std::int64_t number, Node* from = nullptr) {
        RewardTip->addToShow(RW_PROP, PROP_GOLD_ID, number, from);
    }
    std::vector<std::string> counts() const { return texts("Text_num"); }
};

TEST_F(RewardTest, NewsOfOneMomentCoversNoOther) {
    LineMissionTip banner;
    reward(1);
    banner.addToShow(20001);
    MoveMessage->show("A word");
    loop.advance(0.4);
    std::vector<Rect> planks;
    for (const char* strip : {"Image_baseMap_01", "Image_bg"})
        for (const auto& news : loop.scene()->children())
            if (const Node* plank = news->child(strip)) planks.push_back(news->toWorld().apply(plank->boundingBox()));
    ASSERT_EQ(planks.size(), 3);
    std::ranges::sort(planks, {}, &Rect::y);
    for (std::size_t i = 1; i < planks.size(); ++i) EXPECT_GE(planks[i].y, planks[i - 1].top() - 0.01) << i;
}

TEST_F(RewardTest, RewardsComeOneAfterAnother) {
    int runs = 0;
    RewardTip->whenAllShown.push_back([&] { ++runs; });
    RewardTip->reveals[RW_MENU] = [](const auto&) { return make<Node>(); };
    reward(1);
    reward(2);
    RewardTip->addToShow(RW_MENU, 20019);
    reward(3);
    RewardTip->addToShow(0, 0);
    RewardTip->addToShow(RW_PROP, 99);  // unknown
    EXPECT_THAT(counts(), ElementsAre("+1"));
    loop.advance(1.15);
    EXPECT_THAT(counts(), ElementsAre("+2"));
    loop.advance(1.15);
    EXPECT_THAT(counts(), ElementsAre());  // the new recipe stays until the player closes it
    loop.advance(5);
    loop.scene()->removeAllChildren();
    EXPECT_THAT(counts(), ElementsAre("+3"));
    enterScene();  // ends the reward early, and nothing stays blocked
    EXPECT_EQ(runs, 1);
    reward(4);
    EXPECT_THAT(counts(), ElementsAre("+4"));
}

TEST_F(RewardTest, NewsOfOneMomentRestBelowEachOtherAndTheSameAgainCoversItself) {
    const auto heightsAtRest = [this] {
        loop.advance(0.4);
        std::set<double, std::greater<>> heights;
        for (const auto& plank : loop.scene()->children())
            heights.insert(std::round(plank->toWorld(plank->child("Image_baseMap_01")->position()).y));
        loop.advance(2);
        return heights;
    };
    reward(1);
    const auto alone = heightsAtRest();
    EXPECT_THAT(alone, ElementsAre(loop.screenSize().height / 2));
    for (const char* words : {"a request", "a gift", "a request"}) MoveMessage->show(words);
    reward(2);
    const auto together = heightsAtRest();
    ASSERT_THAT(together, testing::SizeIs(3));
    for (auto below = std::next(together.begin()); below != together.end(); ++below)
        EXPECT_GT(*std::prev(below) - *below, 80);
    reward(3);
    EXPECT_EQ(heightsAtRest(), alone);
}

TEST_F(RewardTest, InKoreaRewardsGoWithTheirScreen) {
    const auto screen = make<Node>(), other = make<Node>();
    loop.scene()->addChild(screen);
    loop.scene()->addChild(other);
    reward(1, screen.get());
    reward(2, screen.get());
    screen->removeFromParent();
    EXPECT_THAT(counts(), ElementsAre());
    reward(3, other.get());
    loop.advance(2);
    reward(4);  // doesn't belong to that screen
    other->removeFromParent();
    EXPECT_THAT(counts(), ElementsAre("+4"));
}

TEST_F(RewardTest, AnIconWithoutABonusTellsWhereItComesFrom) {
    EXPECT_EQ(RewardTip->getRewardConfigData(RW_ICON, Default_headId).desc,
              ConfigData->st_head.at(Default_headId).desc);
}

TEST_F(RewardTest, CountsAreSetApartByThreesInJapanAlone) {
    const auto always = Language->informationui.useing_always;
    EXPECT_EQ(CellHelper::getItemNumber(RW_MATERIALS, -1), always);
    EXPECT_EQ(CellHelper::getItemNumber(RW_ICON, 2 * 86400), Language->marketui.lime_day(2));
    for (const auto& [country, text] :
         {std::pair(Country::Korea, "12000"), {Country::China, "12000"}, {Country::Japan, "12,000"}}) {
        QV_COUNTRY = country;
        EXPECT_EQ(CellHelper::getItemNumber(RW_PROP, 12'000), text);
    }
    reward(1234567);
    EXPECT_THAT(counts(), ElementsAre("+1,234,567"));
    loop.advance(2);
    QV_COUNTRY = Country::Korea;
    reward(1234567);
    EXPECT_THAT(counts(), ElementsAre("+1234567"));
    loop.advance(2);
    RewardTip->addToShow(RW_MATERIALS, 800141, 86400 + 1);
    EXPECT_THAT(counts(), ElementsAre(testing::StartsWith("+2"))) << "a part of a day is one";
}

TEST_F(RewardTest, ATipShowsWhileItsItemIsHeld) {
    const auto cell = CellHelper::createOneCell();
    cell.root->setPosition(900, 700);
    loop.scene()->addChild(cell.root);
    Widget& icon = cell.widget("Image_itemIcon");
    for (int refill = 0; refill < 3; ++refill)
        TipNodeHelper->registItemTip(icon, {.tipType = RW_MATERIALS, .item_id = 800141, .nums = -1});
    EXPECT_EQ(icon.children().size(), 1u);

    loop.dispatcher.fingerDown(0, {900, 700});
    const std::string name = ConfigData->st_menu_material.find(800141)->name;
    EXPECT_THAT(texts("Text_name"), ElementsAre(name + "x" + Language->informationui.useing_always));
    const Node& tip = *loop.scene()->descendant("Image_bg")->parent();
    EXPECT_LT(tip.position().x, 900);  // towards the middle
    EXPECT_LT(tip.position().y, 700);
    loop.dispatcher.fingerUp(0);
    EXPECT_THAT(texts("Text_name"), ElementsAre());

    loop.dispatcher.fingerDown(0, {900, 700});
    cell.root->removeFromParent();
    EXPECT_THAT(texts("Text_name"), ElementsAre());

    const auto corner = make<Widget>();
    loop.scene()->addChild(corner);
    TipNodeHelper->createCell(*corner, {.tipType = Skill_Info, .skill_id = 17});
    const Rect background = loop.scene()->descendant("Image_bg1")->boundingBox();
    const Vec2 place = loop.scene()->descendant("Image_bg1")->parent()->position();
    EXPECT_GE(place.x + background.x, 0);
    EXPECT_GE(place.y + background.y, 0);
}

// ---- waiting for the server ----

struct WaitingTest : PopupTest {
    WaitingTest() {
        seedRandom(1);
        logIn();
    }
    void ask() { NetEngine->sendMessage(wire::CReadMail()); }
    bool touchesAreKept() const {
        const Node* sign = loop.scene()->descendant("ArmatureNode_connect");
        return sign && sign->parent()->parent()->isShown();
    }
};

TEST_F(WaitingTest, AServerThatStallsIsLeftByReconnecting) {
    server.silent = true;
    ask();
    pass(1.5);
    EXPECT_TRUE(touchesAreKept());
    EXPECT_FALSE(shows("ArmatureNode_connect"));  // short waits show nothing
    pass(1);
    EXPECT_TRUE(shows("ArmatureNode_connect"));
    EXPECT_FALSE(shows("Button_relogin"));
    EXPECT_TRUE(WaitingLayer->getVisible());
    pass(12);
    EXPECT_TRUE(shows("Button_relogin"));
    EXPECT_TRUE(shows("Button_reconnect"));
    EXPECT_FALSE(WaitingLayer->getVisible());  // other popups stay away

    server.silent = false;
    choose("Button_relogin");
    pass(2);
    EXPECT_EQ(server.connections, 2);
    EXPECT_THAT(server.requests<wire::CReadMail>(), testing::SizeIs(1));
    EXPECT_FALSE(touchesAreKept());
    EXPECT_EQ(restarts, 0);
}

TEST_F(WaitingTest, AReconnectionEndsTheWaitForAReplyThatNeverComes) {
    server.answers["CReadMail"] = std::make_shared<wire::SMailList>();
    ask();
    pass(15);
    EXPECT_TRUE(touchesAreKept());
    choose("Button_relogin");
    pass(2);
    EXPECT_FALSE(touchesAreKept());
    EXPECT_THAT(server.requests<wire::CReadMail>(), testing::SizeIs(1));

    ask();
    pass(12);
    EXPECT_TRUE(touchesAreKept()) << "an ordinary heartbeat ends no wait";
}

TEST_F(WaitingTest, AnAnsweredWaitLeavesNothingBehind) {
    WaitingLayer->show(WaitingLayerModule::TYPE_CONNECT_ING);
    pass(0.5);
    WaitingLayer->hide();
    pass(20);
    EXPECT_FALSE(touchesAreKept());
    EXPECT_TRUE(WaitingLayer->getVisible());
}

TEST_F(WaitingTest, OnlyANewLoginEndsALostSession) {
    RoleData->player_info.business = true;
    server.reachable = false;
    pass(10);
    EXPECT_TRUE(shows("Image_plate")) << "the restaurant goes on, under a sign";
    EXPECT_FALSE(touchesAreKept());
    ask();
    pass(30);
    EXPECT_TRUE(shows("Button_relogin"));
    EXPECT_TRUE(RoleData->player_info.business);
    choose("Button_relogin");
    EXPECT_FALSE(shows("Button_relogin"));
    pass(600);
    EXPECT_TRUE(shows("Button_relogin_01"));
    EXPECT_FALSE(shows("Button_relogin"));
    EXPECT_FALSE(RoleData->player_info.business);
    WaitingLayer->show(WaitingLayerModule::TYPE_CONNECT_ING);
    EXPECT_TRUE(shows("Button_relogin_01"));
    choose("Button_relogin_01");
    EXPECT_EQ(restarts, 1);
}

TEST_F(WaitingTest, AScreenThatWaitsUsesTheSharedOverlay) {
    WaitingLayer->initLayer();
    WaitingLayerModule own;
    own.show(WaitingLayerModule::TYPE_CONNECT_ING);
    EXPECT_TRUE(touchesAreKept());
    EXPECT_EQ(loop.scene()->children().size(), 1u);
    own.hide();
    EXPECT_FALSE(touchesAreKept());
}

}  // namespace
