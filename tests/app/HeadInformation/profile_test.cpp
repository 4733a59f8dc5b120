#include <httplib.h>

#include "ClientTest.h"
#include "Played.h"
#include "Serving.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/MailData.h"
#include "app/HeadInformation/ChangeHeadLayer.h"
#include "app/HeadInformation/ChangeNameLayer.h"
#include "app/HeadInformation/CodeRewardLayer.h"
#include "app/Mail/MailListLayer.h"
#include "app/QVutil.h"
#include "app/Setting/SettingLayer.h"
#include "app/public/QvSound.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/ProfileTexts.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "engine/ui/Bars.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "mail.pb.h"
#include "player.pb.h"
#include "rules/Ids.h"
#include "rules/formulas/Player.h"
#include "shop.pb.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The screens about the player himself, operated by touch.
struct ProfileTest : ClientTest {
    explicit ProfileTest(Country country = Country::Korea) : ClientTest(country) {
        useGameFiles(testing::TempDir());
        settings = Settings();
        platform.globals["origin_info"] = {};
        Language.load();
        loop.enterScene(make<Node>());
        logIn();
        pass(1);  // until everything is answered
    }
    ~ProfileTest() override {
        loop.clear();
        files = Files();
        settings = Settings();
        platform.globals["origin_info"] = {};
        QV_COUNTRY = Country::Korea;
    }
};

// ---- settings ----

TEST_F(ProfileTest, SettingsCountAtOnceAndATapBesideThePanelClosesThem) {
    auto screen = ScreenLayer::open<SettingLayer>();
    step();
    auto& music = find<Slider>("Slider_music");
    EXPECT_EQ(music.percent(), 100);
    const Vec2 knob = music.toWorld({music.size().width, music.size().height / 2});
    loop.dispatcher.fingerDown(0, knob);
    loop.dispatcher.fingerMoved(0, knob - Vec2{2 * music.size().width, 0});
    EXPECT_EQ(settings.getNumber("musics_volume", 1), 0);
    loop.dispatcher.fingerUp(0);
    EXPECT_TRUE(QvSound->getMusicWork()) << "silent, but not switched off";

    for (const auto& [caption, key] :
         {std::pair("Image_leveltip", "UpLevelKey"), std::pair("Image_pushtip", "Push_Message")}) {
        const std::string turnOff = std::string(caption) + "off", turnOn = std::string(caption) + "open";
        tap(turnOff);
        EXPECT_FALSE(settings.getTruth(key, true)) << key;
        EXPECT_FALSE(shows(turnOff));
        tap(turnOn);
        EXPECT_TRUE(settings.getTruth(key, false)) << key;
        EXPECT_TRUE(shows(turnOff));
    }
    tap("Image_music");
    EXPECT_TRUE(screen->isRunning());
    tapAt({5, 5});
    EXPECT_FALSE(screen->isRunning());

    screen = ScreenLayer::open<SettingLayer>();
    step();
    tap("Button_closeSign");
    EXPECT_FALSE(screen->isRunning());
}

TEST_F(ProfileTest, TheHelpGivesTheControlsBackWhenItCloses) {
    const LayoutMap hud = QVutil->createSceneNode("MainUI/MainScene");
    loop.scene()->addChild(hud.root);
    ScreenLayer::open<SettingLayer>()->onEventHelp();
    pass(1);
    EXPECT_FALSE(hud.root->isVisible());
    tapAt({5, 5});
    EXPECT_TRUE(hud.root->isVisible());
}

TEST_F(ProfileTest, ThePushSwitchFollowsThePublishersService) {
    httplib::Server web;
    std::vector<std::string> asked;
    std::string reply = R"({"PushAllowed": false, "PushKey": "k 1", "Country": "KR", "Language": "ko"})";
    web.Get("/push", [&](const httplib::Request& request, httplib::Response& response) {
        asked.push_back(request.target);
        response.set_content(reply, "application/json");
    });
    web.set_keep_alive_max_count(1);
    const Serving serving(web);
    platform.globals["origin_info"] = Value::Map{{"push_url", serving.address() + "/push"}};
    RoleData->user_id = "u&1";
    RoleData->machine_info = "phone";
    RoleData->player_info.name = "콩";
    const auto awaitAnswer = [&](std::size_t count) {
        while (http.isBusy()) http.poll(std::chrono::seconds(1));
        EXPECT_EQ(asked.size(), count);
        step();
    };

    ScreenLayer::open<SettingLayer>();
    step();
    EXPECT_FALSE(shows("Image_pushtipoff") || shows("Image_pushtipopen")) << "until the service has answered";
    awaitAnswer(1);
    EXPECT_FALSE(settings.getTruth("Push_Message", true));
    reply = "";
    tap("Image_pushtipopen");
    awaitAnswer(2);
    EXPECT_TRUE(settings.getTruth("Push_Message", false));
    reply = R"({"Message": "later"})";
    tap("Image_pushtipoff");
    awaitAnswer(3);
    EXPECT_TRUE(settings.getTruth("Push_Message", false)) << "refused";
    EXPECT_TRUE(dialogs.empty()) << "the switch says it";
    EXPECT_TRUE(shows("Image_pushtipoff"));

    const std::string device = "/push?Platform=1&RegUserID=u%261";
    const auto change = [&](const std::string& on) {
        return device + "&NickName=%EC%BD%A9&DeviceID=phone&PushKey=k%201&PushAllowed=" + on + "&PushADAllowed=" + on +
               "&PushNightADAllowed=" + on + "&Country=KR&Language=ko&method=PUT";
    };
    EXPECT_THAT(asked, ElementsAre(device + "&method=GET", change("true"), change("false")));
}

// ---- mail ----

wire::MailInfo mail(int id, MailDataModule::Status status, bool rewarded) {
    wire::MailInfo mail;
    mail.set_mail_id(id);
    mail.set_title("편지 " + std::to_string(id));
    mail.set_status(status);
    mail.set_time(ServerTime->getTime() - 86400);
    if (rewarded) mail.add_rewards()->set_reward_type(5);
    return mail;
}

struct MailTest : ProfileTest {
    MailTest() {
        wire::SMailList list;
        *list.add_mail_list() = mail(1, MailDataModule::unread, true);
        *list.add_mail_list() = mail(2, MailDataModule::read, true);
        *list.add_mail_list() = mail(3, MailDataModule::claimed, true);
        *list.add_mail_list() = mail(4, MailDataModule::read, false);
        receive(list);
        watch(QvEvent::updatePlayer);
    }
    void openMailbox() {
        ScreenLayer::open<MailListLayer>();
        pass(1);
    }
    // Returns a row of the list, counted from the top.
    Node& row(std::size_t place) { return *find("ScrollView_1").children().at(place); }
    template <class Reply>
    void answer(std::initializer_list<int> mail_ids) {
        Reply reply;
        for (const int id : mail_ids) reply.add_mail_ids(id);
        receive(reply);
    }
};

TEST_F(MailTest, TheStoreTellsWhatWaitsAndWhatIsDone) {
    receive(wire::SMailList());  // an empty list takes nothing away
    wire::SNewMail more;
    *more.mutable_mail_info() = mail(1, MailDataModule::read, false);
    receive(more);
    *more.mutable_mail_info() = mail(9, MailDataModule::unread, false);
    receive(more);
    EXPECT_EQ(events.size(), 2u);
    EXPECT_EQ(MailData->mail_list.size(), 5u);
    EXPECT_EQ(MailData->mail_list.back().mail_id, 9);
    EXPECT_EQ(MailData->checkRedPointNum(), 2);
    EXPECT_THAT(MailData->getOneForAllMailReward(), ElementsAre(1, 2));
    EXPECT_THAT(MailData->getReadMailID(), ElementsAre(3, 4));
}

TEST_F(MailTest, TheMailTappedLastIsTheOneThatOpensAndPays) {
    openMailbox();
    tap(*row(0).child("Image_xuanzhong"));
    ASSERT_EQ(sent<wire::CReadMail>().size(), 1u);
    EXPECT_FALSE(shows("Text_neirong")) << "before the server has answered";
    wire::SReadMail read;
    read.set_mail_id(1);
    receive(read);
    EXPECT_EQ(MailData->checkRedPointNum(), 0);
    tap(*row(1).child("Image_xuanzhong"));  // the list still moves aside
    pass(1);
    ASSERT_TRUE(shows("Text_neirong"));

    tap(*find("Image_fujian").parent()->child("Button_sure"));
    ASSERT_EQ(sent<wire::CGetMailReward>().size(), 1u);
    EXPECT_THAT(sent<wire::CGetMailReward>()[0].mail_ids(), ElementsAre(2));
    EXPECT_THAT(toasts, IsEmpty());
    answer<wire::SGetMailReward>({2});
    EXPECT_THAT(toasts, ElementsAre(Language->get_succeed));
    EXPECT_THAT(MailData->getOneForAllMailReward(), ElementsAre(1));
    EXPECT_TRUE(shows("Image_word3")) << "claimed";
}

TEST_F(MailTest, DeletingTheOpenMailClosesIt) {
    openMailbox();
    tap(*row(3).child("Image_xuanzhong"));
    pass(1);
    ASSERT_TRUE(shows("Text_neirong"));
    tap("Button_cancel");
    ASSERT_EQ(sent<wire::CDelMails>().size(), 1u);
    EXPECT_THAT(sent<wire::CDelMails>()[0].mail_ids(), ElementsAre(3, 4));
    answer<wire::SDelMails>({});  // refused
    EXPECT_EQ(MailData->mail_list.size(), 4u);
    answer<wire::SDelMails>({3, 4});
    pass(1);
    EXPECT_FALSE(shows("Text_neirong"));
    EXPECT_EQ(find("ScrollView_1").children().size(), 2u);
}

// ---- who the player is ----

TEST_F(ProfileTest, ANewNameIsCheckedPaidAndShown) {
    auto& player = RoleData->player_info;
    player.name = "콩";
    player.pink_diamond = 99;
    watch(QvEvent::ChangeName);
    ScreenLayer::open<ChangeNameLayer>();
    pass(1);
    auto& field = find<TextField>("TextField_name");
    const auto asked = [&](const char* name) {
        dialogs.clear();
        field.setText(name);
        tap("Button_exchange");
        return !dialogs.empty() && dialogs[0].type == AlertModule::TYPE_YES_NO;
    };
    EXPECT_FALSE(asked("콩이")) << "too dear";
    player.pink_diamond = 100;
    for (const char* refused : {"", "콩", "Bean?"}) EXPECT_FALSE(asked(refused)) << refused;
    EXPECT_THAT(toasts, testing::Contains(Language->roleui.same_name).Times(1));

    server.silent = true;
    ASSERT_TRUE(asked("아홉글자인이름이다요"));
    dialogs[0].callback(true);
    wire::SSetName reply;
    reply.set_ret(wire::NAME_TAKEN);
    receive(reply);
    EXPECT_EQ(player.name, "콩");
    EXPECT_EQ(field.text(), "아홉글자인이름이");
    dialogs[0].callback(true);
    reply.clear_ret();
    receive(reply);
    EXPECT_EQ(player.name, "아홉글자인이름이");
    EXPECT_EQ(toasts.back(), Language->roleui.change_name_success);
    EXPECT_EQ(field.text(), "") << "ready for another";
    EXPECT_THAT(events, ElementsAre(QvEvent::ChangeName.name));
}

TEST_F(ProfileTest, TheNameDialogSuitsTheKeyboardAtHand) {
    RoleData->player_info.pink_diamond = 100;
    for (const std::string device : {"android", "windows"}) {
        SCOPED_TRACE(platform.name = device);
        ScreenLayer::open<ChangeNameLayer>();
        const Node& panel = *find("TextField_name").parent();
        const double home = panel.position().y;
        pass(1);
        EXPECT_EQ(loop.keyboard.receiver() == nullptr, platform.isPhone());
        if (platform.isPhone()) tap("TextField_name");
        pass(1);
        EXPECT_EQ(panel.position().y > home, platform.isPhone());
        loop.keyboard.receiver()->typed("Bori");
        if (!platform.isPhone()) loop.keyboard.receiver()->pressed(Key::enter);
        EXPECT_EQ(dialogs.size(), platform.isPhone() ? 0u : 1u);

        // On a desktop, the field gets the keyboard back while the button is held. The dialog must still close.
        hold("Button_guanbi");
        pass(2);
        EXPECT_FALSE(shows("TextField_name"));
    }
}

TEST_F(ProfileTest, ALentHeadIconRunsOutUnderThePlayersEyes) {
    ConfigData->init();
    const auto own = [](int icon, std::int64_t end) {
        wire::HeadData head;
        head.set_icon_id(icon);
        head.set_end_time(end);
        DyHeadIcon->addHead(head);
    };
    int& worn = RoleData->player_info.icon_id;
    worn = 6001;
    own(6001, -1);
    own(6002, ServerTime->getTime() + 60);
    const auto screen = ScreenLayer::open<ChangeHeadLayer>();
    pass(1);
    const auto cell = [&](std::size_t place) { return find("ScrollView_head").children().at(place); };
    const auto exchange = [&] { tap(*find("Image_headbg").parent()->child("Button_exchange")); };

    exchange();
    tap(*cell(2)->child("Image_icon"));
    exchange();
    EXPECT_THAT(toasts, ElementsAre(Language->informationui.head_useing, Language->informationui.not_have_head));
    tap(*cell(1)->child("Image_icon"));
    exchange();
    ASSERT_EQ(dialogs.size(), 1u);
    dialogs[0].callback(true);
    step();
    step();
    EXPECT_EQ(worn, 6002);
    EXPECT_TRUE(cell(1)->child("Image_using")->isVisible());
    EXPECT_FALSE(cell(0)->child("Image_using")->isVisible());

    watch(QvEvent::ChangeHeadIcon);
    pass(61);
    EXPECT_EQ(worn, 6001);
    EXPECT_FALSE(DyHeadIcon->isOwnHead(6002));
    EXPECT_TRUE(cell(1)->child("Image_lock")->isVisible());
    EXPECT_EQ(events.size(), 1u);
}

TEST_F(ProfileTest, AGiftCodeIsSentInCapitalsAndItsGiftsAreShown) {
    loop.scene()->addChild(make<CodeRewardLayer>());
    EXPECT_TRUE(find<TextField>("TextField_key").isTyping());
    tap("Button_exchange");
    EXPECT_THAT(sent<wire::CPackCodeReward>(), IsEmpty());
    find<TextField>("TextField_key").setText("ab-1 콩");
    tap("Button_exchange");
    ASSERT_EQ(sent<wire::CPackCodeReward>().size(), 1u);
    EXPECT_EQ(sent<wire::CPackCodeReward>()[0].pack_code(), "AB-1 콩");
    wire::SPackCodeReward reply;
    for (const int item : {2, 3}) {
        auto& reward = *reply.add_rewards();
        reward.set_reward_type(5);
        reward.set_item_id(item);
        reward.set_number(10);
    }
    receive(reply);
    EXPECT_THAT(rewards, ElementsAre(Reward{5, 2, 10}, Reward{5, 3, 10}));
    reply.set_ret(wire::NOT_FOUND);
    receive(reply);
    EXPECT_THAT(toasts, ElementsAre(Language->activityui.gift_code_err));
}

TEST_F(Played, OneTypesOnAfterAWrongCodeAndAfterANo) {
    Keyboard& keys = Loop::current()->keyboard;
    ScreenLayer::open<CodeRewardLayer>();
    keys.typed("welcom"), keys.pressed(Key::enter);
    settle();
    EXPECT_EQ(toasts.back(), Language->activityui.gift_code_err);
    keys.typed("e"), keys.pressed(Key::enter);
    settle();
    EXPECT_EQ(sent<wire::CPackCodeReward>().back().pack_code(), "WELCOME");

    give(PROP_PINK_DIAMOND_ID, player::newNamePrice);
    ScreenLayer::open<ChangeNameLayer>();
    pass(1);
    keys.typed("Bor"), keys.pressed(Key::enter);
    waitFor("Button_YES");
    pass(1);
    keys.pressed(Key::enter);  // Enter doesn't agree to a price
    tap("Button_NO");
    waitUntilGone("Button_NO");
    keys.typed("i");
    EXPECT_EQ(text("TextField_name"), "Bori");
    EXPECT_THAT(sent<wire::CSetName>(), IsEmpty());
}

TEST_F(Played, AGiftCodeMayBeCopiedWithABlankAndNoneIsTooLong) {
    ScreenLayer::open<CodeRewardLayer>();
    auto& field = find<TextField>("TextField_key");
    const auto gold = RoleData->player_info.gold;
    for (const std::string& copied : {std::string(1 << 20, 'x'), std::string(" welcome ")}) {
        toasts.clear();
        field.setText("");
        field.paste(copied);
        tap("Button_exchange");
        settle();
    }
    EXPECT_THAT(toasts, IsEmpty());
    EXPECT_EQ(RoleData->player_info.gold, gold + 10000);
    EXPECT_LE(sent<wire::CPackCodeReward>().front().pack_code().size(), 4096u) << "a longer one would cut the line";
}

}  // namespace
