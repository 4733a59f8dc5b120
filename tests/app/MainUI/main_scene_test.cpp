#include "ClientTest.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Define.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/JapanUI/HelpLayer.h"
#include "app/Language.h"
#include "app/MainUI/MainScene.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/texts/MainScreenTexts.h"
#include "engine/Platform.h"
#include "engine/animation/Armature.h"
#include "engine/files/Files.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "player.pb.h"
#include "reward.pb.h"
#include "scene.pb.h"

using namespace engine;

namespace {

struct MainSceneTest : ClientTest {
    explicit MainSceneTest(Country country = Country::Korea) : ClientTest(country) {
        useGameFiles();
        Language.load();
        ConfigData->init();
        player.guide = 10000;
        player.ct_level = 3;
        scene = MyApp->enterScene("MainScene");
        map = QVutil->createMap(*scene);
        pass(3);  // the restaurant is built first
    }
    ~MainSceneTest() override {
        loop.clear();
        files = Files();
    }

    MainScene& main() { return dynamic_cast<MainScene&>(*scene); }
    // The name of the way (see Ways.h) that a tap on the button takes.
    std::string wayOf(const Target& button) {
        std::string taken;
        const auto note = [&]<class... Arguments>(Way<Arguments...> way) -> std::shared_ptr<void> {
            return std::make_shared<Offer<Arguments...>>(way, [&taken, way](Arguments...) { taken += way.name; });
        };
        const auto noteAll = [&](auto... each) { return std::vector{note(each)...}; };
        using namespace Ways;
        const auto offers = noteAll(chapters, management, furnitureShop, arranging, diamondShop, activities, presents,
                                    market, friends, chat, ranking, missions, recruitment, giftShop, league, adverts,
                                    petNotes, notice, hostSale, hostChat);
        tap(button);
        return taken;
    }

    RoleDataModule::PlayerInfo& player = RoleData->player_info;
    Ref<View> scene;
    LayoutMap map;
};

TEST_F(MainSceneTest, EveryControlLeadsToItsScreen) {
    const std::pair<const char*, const char*> front[] = {
        {"Button_run", "chapters"},      {"Button_operate", "management"}, {"Button_decorate", "furnitureShop"},
        {"Button_arrange", "arranging"}, {"Button_pay", "diamondShop"},    {"Button_activity", "activities"},
        {"Button_present", "presents"},  {"Button_market", "market"},      {"Button_friend", "friends"},
        {"Button_chat", "chat"},         {"Button_rank", "ranking"},       {"Button_mission", "missions"},
        {"Button_call", "recruitment"},  {"Image_pink", "diamondShop"},    {"Image_blue", "giftShop"}};
    for (const auto& [button, screen] : front) EXPECT_EQ(wayOf(button), screen) << button;

    tap("Button_more");
    pass(1);
    const std::pair<const char*, const char*> back[] = {{"Button_operate", "management"},
                                                        {"Button_msls", "league"},
                                                        {"Button_guanggao", "adverts"},
                                                        {"Button_note", "petNotes"}};
    for (const auto& [button, screen] : back) EXPECT_EQ(wayOf(button), screen) << button;
    EXPECT_FALSE(shows("Button_gonggao_Jp"));
}

TEST_F(MainSceneTest, SharingIsThePhonesAndADesktopSaysSo) {
    std::vector<std::string> asked;
    SDKCenter->bridge = [&](std::string_view operation, const Value&) {
        return asked.emplace_back(operation), Value();
    };
    tap("Button_more");
    pass(1);
    tap("Button_share");
    EXPECT_EQ(toasts.back(), Language->mainui.share_on_phone);
    platform.name = "android";
    tap("Button_share");
    platform = Platform();
    SDKCenter->bridge = {};
    EXPECT_EQ(asked, std::vector<std::string>{"onSdkShare"});
}

struct JapaneseMainSceneTest : MainSceneTest {
    JapaneseMainSceneTest() : MainSceneTest(Country::Japan) {}
    ~JapaneseMainSceneTest() override { QV_COUNTRY = Country::Korea; }
};
TEST_F(JapaneseMainSceneTest, HasAButtonForNews) { EXPECT_EQ(wayOf("Button_gonggao_Jp/Button_rank"), "notice"); }

TEST_F(JapaneseMainSceneTest, TheFirstHelpOfAScreenIsRewardedOnce) {
    logIn();
    std::vector<Ref<HelpButtonNode>> buttons;
    for (const int type : {FRIEND_HELP, FRIEND_HELP, RANK_HELP}) {
        buttons.push_back(make<HelpButtonNode>(type));
        buttons.back()->setPosition(200 + 100 * double(buttons.size()), 400);
        scene->addChild(buttons.back());
    }
    const auto plain = [&](int i) { return buttons[std::size_t(i)]->descendant("Button_help")->isVisible(); };
    EXPECT_FALSE(plain(0) || plain(1) || plain(2));
    tap(within(*buttons[0], "Button_kejibi"));
    ASSERT_EQ(sent<wire::CGetHelpReward>().size(), 1u);
    EXPECT_EQ(sent<wire::CGetHelpReward>()[0].help_id(), 1 << (FRIEND_HELP - 1));
    EXPECT_TRUE(loop.scene()->descendant("PageView_1")) << "the pages don't wait for the answer";

    step();
    rewards.clear();  // drops the rewards of the scripted server's own answer, which names no screen
    wire::SGetHelpReward reward;
    reward.set_help_id(1 << (FRIEND_HELP - 1));
    receive(reward);
    EXPECT_TRUE(plain(0) && plain(1) && !plain(2));
    EXPECT_EQ(rewards, (std::vector<Reward>{{RW_PROP, PROP_BLUE_DIAMOND_ID, 10}}));
}

TEST_F(JapaneseMainSceneTest, HelpPagesTurnFromTheFirstToTheLast) {
    const auto help = ScreenLayer::open<HelpLayer>(MAIN_HOME_HELP);
    pass(1);
    const LayoutMap book = QVutil->createMap(*help);
    const auto arrows = [&] { return std::pair(book["Button_left"].isVisible(), book["Button_right"].isVisible()); };
    EXPECT_EQ(arrows(), std::pair(false, true));
    tap(book["Button_right"]);
    pass(1);
    EXPECT_EQ(arrows(), std::pair(true, false));
    tap(book["Button_guanbi"]);
    pass(1);
    EXPECT_FALSE(help->parent());
}

TEST_F(MainSceneTest, HelpOnPopularityLeadsToWhatRaisesIt) {
    const std::pair<const char*, const char*> ways[] = {{"Button_goto1", "management"},
                                                        {"Button_goto2", "furnitureShop"}};
    for (const auto& [button, screen] : ways) {
        tap("Button_populartip");
        pass(3);  // the restaurant is built first
        const auto help = Ref<Node>(loop.scene()->descendant("PageView_1"));
        ASSERT_TRUE(help);
        EXPECT_EQ(wayOf(*QVutil->createMap(*help)["Node_1"].child(button)), screen);
        EXPECT_FALSE(loop.scene()->descendant("PageView_1"));
    }
}

TEST_F(MainSceneTest, TheCardFollowsThePlayer) {
    logIn();
    player.ct_level = 3;
    const auto& bar = map.get<LoadingBar>("LoadingBar_resexp");
    const int needed = static_cast<int>(ConfigData->st_res_lv.find(3)->res_exp);
    wire::SSceneChangeExp exp;
    exp.set_exp(needed / 2);
    receive(exp);
    EXPECT_EQ(bar.percent(), needed / 2 * 100 / needed);
    EXPECT_TRUE(map.get<Armature>("ArmatureNode_resExp").isPlaying());

    player.ct_level = 15;
    player.name = "강아지식당";
    player.level = 77;
    for (int id = 1; id <= 3; ++id) MailData->addNewMail({.mail_id = id});
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    EXPECT_EQ(bar.percent(), 100) << "the top level";
    EXPECT_EQ(text("Text_exp_M") + " " + text("Text_playerlvl_M") + " " + text("Text_name"), "15 77 강아지식당");
    EXPECT_TRUE(shows("Image_mail"));
    EXPECT_EQ(text("mail_num"), "3");

    wire::SChnageCustome popularity;
    popularity.set_moods(42);
    receive(popularity);
    EXPECT_EQ(map.get<DigitLabel>("AtlasLabel_popular").text(), "42");
    popularity.clear_moods();
    receive(popularity);
    EXPECT_EQ(map.get<DigitLabel>("AtlasLabel_popular").text(), "0");
}

TEST_F(MainSceneTest, EachRedDotHearsOfItsOwnNews) {
    const char* dots[] = {"Image_mission_tip", "Image_menu_tip", "Image_present_tip", "Image_activity_tip",
                          "Image_market_tip"};
    wire::MissionStateData request;
    request.set_mission_class(MISSION_TYPE_LINE);
    request.set_mission_id(20001);
    MissionData->addProtoMission(request);
    EXPECT_TRUE(shows("Image_market_tip")) << "nobody has looked at the goods yet";
    ShopData->marketRedPoint = false;
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MARKET_REDPOINT);
    DyPersent->setMallRedPoint(1, true);
    ShopData->marketRedPoint = true;
    DyActivity->residentPayCharge = ConfigData->st_activity_pay.front().diamond;
    wire::PropItemData chips;  // for a recipe
    chips.set_prop_id(ConfigData->st_menu.begin()->menu_chip_id);
    chips.set_num(ConfigData->st_menu.begin()->menu_chip_num);
    PropData->addProp(chips);
    for (int kind = MISSION_REDPOINT; kind <= MARKET_REDPOINT; ++kind) {
        const char* dot = dots[kind - 1];
        EXPECT_FALSE(shows(dot));
        QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, kind);
        EXPECT_TRUE(shows(dot));
    }
    tap("Button_market");
    EXPECT_FALSE(shows("Image_market_tip")) << "the new goods have been seen";

    FriendData->addVerifyData({.player_id = 2});
    QvEventCenter->DispichEvent(QvEvent::updateHomeFriendRedPoint);
    QvEventCenter->DispichEvent(QvEvent::addChatRedPoint, false);
    EXPECT_TRUE(shows("Image_friend_tip") && shows("Image_hongdian"));
    QvEventCenter->DispichEvent(QvEvent::addChatRedPoint, true);
    EXPECT_FALSE(shows("Image_hongdian"));
}

TEST_F(MainSceneTest, TheRowSlidesAwayAndTheRestCanFollow) {
    EXPECT_TRUE(main().getManageBtnPos());
    EXPECT_FALSE(shows("Button_down"));
    tap("Button_manadge");
    pass(1);
    EXPECT_FALSE(main().getManageBtnPos() || shows("Button_menu"));
    EXPECT_TRUE(shows("Button_run") && shows(map["Image_4"]));

    tap("Button_down");
    pass(1);
    EXPECT_FALSE(shows("Button_run") || shows("Text_name") || shows("Button_set") || shows("Button_down"));
    tap("Button_up");
    pass(1);
    EXPECT_TRUE(shows("Button_run") && shows("Button_down"));

    tap("Button_manadge");
    pass(1);
    EXPECT_TRUE(main().getManageBtnPos() && shows("Button_menu"));
    EXPECT_TRUE(shows(map["Image_4"]) && !shows("Button_down"));
}

TEST_F(MainSceneTest, AVisitBringsItsOwnControls) {
    const Node& ownChat = find("Button_chat");
    FriendData->On_FriendData = {.player_id = 2, .level = 9, .name = "옆집"};
    FriendData->addFriend(*FriendData->On_FriendData);
    FriendData->Home_MsgData = {.moods = 5, .scene_level = 4};
    QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
    EXPECT_FALSE(shows("Text_name") || shows(ownChat) || shows("Button_run"));
    EXPECT_EQ(text("Text_namefd") + text("Text_expfd_M"), "옆집4");
    EXPECT_EQ(wayOf("sButton_sale"), "hostSale");
    EXPECT_EQ(wayOf("Node_top_friendr/Button_chat"), "hostChat");

    FriendData->Home_MsgData->moods = 6;
    QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
    EXPECT_EQ(text("Text_namefd") + map.get<DigitLabel>("AtlasLabel_popularfriend").text(), "옆집6");

    watch(QvEvent::InitFurniture);
    tap("Button_visit");
    EXPECT_EQ(events.size(), 1u) << "the own restaurant returns";
    EXPECT_FALSE(FriendData->Home_MsgData);
    EXPECT_TRUE(shows("Text_name") && shows("Button_run"));
    EXPECT_FALSE(shows("Text_namefd"));
}

// ---- the speech bubble ----

struct TalkBubbleTest : MainSceneTest {
    void announce(TalkQueues::Kind kind) {
        if (Define->ButtonTalkData.add(kind)) QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
    }
    void wait(double seconds) {
        for (const double end = elapsed + seconds; elapsed < end;) step(0.05);
    }
    // The kind of the prompt in the speech bubble, or -1 if there is none.
    int said() const {
        if (!shows("FileNode_qipao")) return -1;
        int kind = 0;
        while (Language->ButtonTalk[kind + 1] != text("Text_1_M")) ++kind;
        return kind;
    }
};

TEST_F(TalkBubbleTest, EveryPromptStandsASecondAndTheLastOneFive) {
    EXPECT_EQ(said(), -1);
    announce(TalkQueues::staffChatter);
    wait(0.5);
    announce(TalkQueues::loyaltyLow);
    announce(TalkQueues::customerDelighted);
    EXPECT_EQ(said(), TalkQueues::staffChatter);
    wait(0.75);
    EXPECT_EQ(said(), TalkQueues::customerDelighted) << "by rank, not by arrival";
    wait(1);
    EXPECT_EQ(said(), TalkQueues::loyaltyLow);
    wait(2);
    announce(TalkQueues::customerUnhappy);
    EXPECT_EQ(said(), TalkQueues::customerUnhappy) << "at once, as the one before has had its second";
    wait(4.5);
    EXPECT_EQ(said(), TalkQueues::customerUnhappy);
    wait(1);
    EXPECT_EQ(said(), -1);
}

TEST_F(TalkBubbleTest, ATapLeadsToThePlaceThatThePromptIsAbout) {
    std::vector<int> tabs;
    const Offer window(Ways::management, [&](int tab) { tabs.push_back(tab); });
    for (const auto kind : {TalkQueues::staffChatter, TalkQueues::customerDelighted, TalkQueues::customerUnhappy,
                            TalkQueues::loyaltyLow, TalkQueues::upgradePossible}) {
        announce(kind);
        wait(1.5);
        tapAt(middleOf("FileNode_qipao/Image_1"));
        EXPECT_EQ(said(), kind);
    }
    EXPECT_EQ(tabs, (std::vector<int>{1, 3, 3, 1}));
}

}  // namespace
