#include "ClientTest.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Language.h"
#include "app/QVutil.h"
#include "app/QvExitTip.h"
#include "app/Ways.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/ServerTime.h"
#include "app/public/money/TopCurrencyNode.h"
#include "engine/files/Files.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

struct CommonTest : ClientTest {
    CommonTest() {
        useGameFiles();
        ConfigData->init();
        loop.enterScene(scene);
    }
    ~CommonTest() override { files = Files(); }

    RoleDataModule::PlayerInfo& player = RoleData->player_info;
    Ref<Node> scene = make<Node>();
};

TEST_F(CommonTest, LeavingTakesTwoPressesWithinThreeSeconds) {
    const auto farewell = [this] { return loop.scene()->descendant("Node_bottom") != nullptr; };
    QvExitTip::onExit();
    EXPECT_TRUE(farewell());
    pass(3.5);
    EXPECT_FALSE(farewell());
    QvExitTip::onExit();
    MyApp->enterScene("LaunchScene");  // the game began anew meanwhile
    QvExitTip::onExit();
    EXPECT_TRUE(farewell());
    EXPECT_FALSE(loop.hasEnded());
    QvExitTip::onExit();
    EXPECT_TRUE(loop.hasEnded());
}

TEST_F(CommonTest, HelpOpensOnItsFirstPage) {
    const LayoutMap help = QVutil->createSceneNode("HelpUI/Node_popularity");
    help.root->setPosition(600, 400);
    scene->addChild(help.root);
    auto& pages = help.get<PageView>("PageView_1");
    const auto shows = [&](const char* page) { return pages.boundingBox().x == help[page].worldPosition().x - 600; };
    EXPECT_TRUE(shows("Panel_1"));
    pages.turnTo(1);
    pass(1);
    EXPECT_TRUE(shows("Panel_2"));
}

TEST_F(CommonTest, TheClockIsTheDevicesUntilTheServerTells) {
    EXPECT_EQ(ServerTime->getTime(), deviceStart);
    deviceStart += 60;  // the player sets the device's clock right
    EXPECT_EQ(ServerTime->getTime(), deviceStart);
    ServerTime->setTime(deviceStart - 7);
    pass(5);
    deviceStart += 60;
    EXPECT_EQ(ServerTime->getTime(), deviceStart - 62);
}

TEST_F(CommonTest, WhoeverIsStillBeingTaughtIsNotLedToTheFurniture) {
    QV_COUNTRY = Country::Japan;
    player.guide = 9999;
    for (const int way : {FastSkipHelperModule::UI_ID_CHAPTER, FastSkipHelperModule::UI_ID_Decorate})
        FastSkipHelper->skipView(way);
    EXPECT_EQ(toasts, std::vector(2, Language->wait_guke_find));
}

// ---- the currency bar ----

struct CurrencyBarTest : CommonTest {
    CurrencyBarTest() {
        limit = ConfigData->st_player_lv.find(player.level)->gold_limit;
        player.gold = limit / 4;
        bar = TopCurrencyNode->initCurrencyNode();
        bar.root->setPosition(600, 400);
        scene->addChild(bar.root);
    }
    void change(std::int64_t gold) {
        player.gold = gold;
        QvEventCenter->DispichEvent(QvEvent::GCEchange);
    }
    std::string shown(const char* text) const { return bar.text(text).text(); }
    // The gain that rises over the bar.
    std::string gain() const {
        const Node* word = bar.root->descendant("Text_money_M");
        return word ? static_cast<const Label*>(word)->text() : "";
    }

    std::int64_t limit = 0;
    LayoutMap bar;
};

TEST_F(CurrencyBarTest, GoldIsMeasuredAgainstTheLevelsLimit) {
    EXPECT_EQ(bar.get<LoadingBar>("LoadingBar_1").percent(), 25);
    player.level = 2;
    change(2 * limit);
    const std::int64_t next = ConfigData->st_player_lv.find(2)->gold_limit;
    ASSERT_NE(next, limit);
    EXPECT_EQ(bar.get<LoadingBar>("LoadingBar_1").percent(), 100);
    change(limit);
    EXPECT_EQ(bar.get<LoadingBar>("LoadingBar_1").percent(), 100.0 * limit / next);

    loop.dispatcher.fingerDown(0, bar["Image_gold"].worldPosition());
    EXPECT_TRUE(bar["Image_goldmax"].isVisible());
    EXPECT_EQ(shown("Text_goldmax_M"), QVutil->getNumString(next));
    loop.dispatcher.fingerMoved(0, {0, 0});
    loop.dispatcher.fingerUp(0);
    EXPECT_FALSE(bar["Image_goldmax"].isVisible());
}

TEST_F(CurrencyBarTest, OnlyAGainRisesAndOnlyWhileTheBarIsThere) {
    EXPECT_EQ(gain(), "");
    change(player.gold - 100);
    EXPECT_EQ(gain(), "");
    change(player.gold + 1500);
    EXPECT_EQ(gain(), "+1500");
    pass(0.5);
    change(player.gold + 94);
    EXPECT_EQ(gain(), "+94") << "in its place";
    pass(3.5);
    EXPECT_EQ(gain(), "");

    bar.root->removeFromParent();
    change(player.gold + 77);
    scene->addChild(bar.root);
    EXPECT_EQ(gain(), "") << "what came in meanwhile is old news";
    EXPECT_EQ(shown("Text_goldnum_M"), QVutil->getNumString(player.gold));
}

TEST_F(CurrencyBarTest, TheSecondSlotLeadsToTheShopThatSellsItsCurrency) {
    std::vector<int> tabs;
    const Offer shop(Ways::giftShop, [&](int tab) { tabs.push_back(tab); });
    player.friend_point = 1234;
    for (const auto type :
         {TopCurrencyNodeModule::FRIEND, TopCurrencyNodeModule::ADCOIN, TopCurrencyNodeModule::NONE}) {
        TopCurrencyNode->changeTopType(bar, type);
        EXPECT_EQ(shown("Text_bluednum") == "1,234", type == TopCurrencyNodeModule::FRIEND);
        tap(bar["Button_blueadd"]);
    }
    EXPECT_EQ(tabs, (std::vector<int>{LB_FRIEND, LB_PINK, LB_CORGI}));
}

TEST_F(CommonTest, TheMarkerNamesWhatIsMissing) {
    QV_COUNTRY = Country::Japan;
    player.gold = 100, player.adorn_coin = 10;
    const LayoutMap marker = QVutil->createCellNode("GonggongUI/Node_nomoney");
    const auto shown = [&](std::int64_t gold, std::int64_t coins) -> std::string {
        TopCurrencyNode->updateMoneyTip(*marker.root, gold, coins);
        if (!marker.root->isVisible()) return "";
        return marker.image("Image_1_0").path().substr(marker.image("Image_1_0").path().size() - 5);
    };
    EXPECT_EQ(shown(100, 10), "");
    EXPECT_EQ(shown(101, 10), "1.png");
    EXPECT_EQ(shown(0, 11), "2.png");
    EXPECT_EQ(shown(101, 11), "3.png");
}

// ---- jumps by number ----

struct JumpTest : CommonTest {
    std::string asked;
    template <class... Arguments>
    Offer<Arguments...> noting(Way<Arguments...> way, std::string name) {
        return {way,
                [this, name](Arguments... targets) { asked += (name + ... + (":" + std::to_string(targets))) + " "; }};
    }
    const Offer<int> book = noting(Ways::recipeBook, "1"), management = noting(Ways::management, "5"),
                     shop = noting(Ways::giftShop, "100"), arranging = noting(Ways::arranging, "adorn");
    const Offer<> chapters = noting(Ways::chapters, "chapter");
    const Offer<int, int> furniture = noting(Ways::furnitureShop, "decorate");

    std::string jump(int id, int target = 0) {
        asked.clear();
        FastSkipHelper->skipView(id, target);
        return asked;
    }
};

TEST_F(JumpTest, EachNumberOpensItsScreen) {
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_NO_Skip) + jump(77), "");
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_Menu, 1001), "1:1001 ");
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_MANAGEMENT_Menu), "5:2 ");
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_Menu_Produce, 1001), "1:1001 ") << "the recipe is locked";
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_LiBao_KJ), "100:1 ");

    FastSkipHelper->skipLB("?");
    asked.clear();
    dialogs.at(0).callback(false);
    EXPECT_EQ(asked, "");
    dialogs.at(0).callback(true);
    EXPECT_EQ(asked, "100:2 ");
}

TEST_F(JumpTest, TheMainScenesOwnScreensWaitForTheTutorial) {
    MyApp->enterScene("HomeScene")->setName("MainScene");
    auto missions = make<Node>();
    loop.scene()->addChild(missions);
    FastSkipHelper->current_layer = missions;

    player.guide = 9999;
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_CHAPTER) + jump(FastSkipHelperModule::UI_ID_Decorate), "");
    EXPECT_EQ(toasts.size(), 2u);
    EXPECT_TRUE(missions->parent());

    player.guide = 10000;
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_CHAPTER), "adorn:0 ");
    EXPECT_FALSE(missions->parent()) << "it would lie over the main scene's screen";
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_MANAG), "chapter ");
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_Decorate), "decorate:0:0 ");
    MyApp->enterScene("VisitScene");
    EXPECT_EQ(jump(FastSkipHelperModule::UI_ID_CHAPTER), "");
}

}  // namespace
