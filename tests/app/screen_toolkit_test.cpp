// What screens are made of: ways, closing, lists, replies, prices, countdowns.
#include <limits>

#include "ClientTest.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MenuData.h"
#include "app/HeadInformation/ChangeHeadLayer.h"
#include "app/Language.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/net/Bounds.h"
#include "app/public/Countdown.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/money/Price.h"
#include "mail.pb.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "pet.pb.h"
#include "player.pb.h"
#include "rules/Ids.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct ScreenToolkitTest : ClientTest {
    explicit ScreenToolkitTest(Country country = Country::Korea) : ClientTest(country) {
        useGameFiles();
        Language.load();
        ConfigData->init();
        loop.enterScene(make<Node>());
        logIn();
    }
    ~ScreenToolkitTest() override {
        loop.clear();
        files = Files();
    }

    template <class Kind>
    Kind& add() {
        const auto node = make<Kind>();
        loop.scene()->addChild(node);
        return *node;
    }
    void receiveMails(int count) {
        wire::SMailList list;
        for (int id = 1; id <= count; ++id) {
            wire::MailInfo& mail = *list.add_mail_list();
            mail.set_mail_id(id);
            mail.set_title("mail " + std::to_string(id) + ".");
            mail.set_status(MailDataModule::read);
            mail.add_rewards()->set_reward_type(RW_PROP);
        }
        receive(list);
    }
};

TEST_F(ScreenToolkitTest, AWayLeadsToItsLatestOffer) {
    constexpr Way<int, std::string> way{"attic"};
    std::vector<std::string> opened;
    {
        const Offer first(way, [&](int number, std::string word) { opened.push_back(std::to_string(number) + word); });
        {
            const Offer second(way, [&](int, std::string) { opened.push_back("second"); });
            way();
            way.all(1, "a");
        }
        way(2);
    }
    EXPECT_THAT(opened, ElementsAre("second", "1a", "second", "2"));
}

// ---- closing ----

struct JapaneseToolkitTest : ScreenToolkitTest {
    JapaneseToolkitTest() : ScreenToolkitTest(Country::Japan) { RoleData->player_info.guide = 10000; }
    ~JapaneseToolkitTest() override { QV_COUNTRY = Country::Korea; }
};

TEST_F(JapaneseToolkitTest, AScreenThatDeclinesKeepsTheKeyUntilItLeaves) {
    struct Stubborn : ScreenLayer {
        Stubborn() { closesOn(backKey, atOnce); }
        void dismiss() override {
            if (++asked == 2) ScreenLayer::dismiss();
        }
        int asked = 0;
    };
    Ways::mailbox();
    const auto above = ScreenLayer::open<Stubborn>();
    pass(1);
    pressBack();
    EXPECT_TRUE(above->parent());
    pressBack();
    EXPECT_FALSE(above->parent());
    EXPECT_EQ(MyApp->findLayerIndex("MailListLayer"), 1);
    pressBack();
    EXPECT_FALSE(shows("ScrollView_1"));
    EXPECT_FALSE(MyApp->isTopClosLayer());
}

TEST_F(ScreenToolkitTest, ARibbonThatSticksOutBelongsToThePopup) {
    ScreenLayer::open<ChangeHeadLayer>();
    pass(1);
    const Node& panel = find("Image_bg");
    const auto above = [&](double share) {
        return panel.toWorld({panel.size().width * share, panel.size().height + 8});
    };
    tapAt(above(0.5));
    pass(1);
    ASSERT_TRUE(shows("ScrollView_head"));
    tapAt(above(0.05));
    pass(1);
    EXPECT_FALSE(shows("ScrollView_head"));
}

TEST_F(ScreenToolkitTest, AFingerThatWasDownWhenARequestLeftMakesNoSecond) {
    Ways::friends();
    pass(1);
    hold("Image_add2", 0.2, [] { requests::missions(1); });
    EXPECT_FALSE(shows("Image_add1"));
    receive(wire::SGetMission());
    tap("Image_add2");
    EXPECT_TRUE(shows("Image_add1"));
}

// ---- lists ----

TEST_F(ScreenToolkitTest, ALongListHoldsOnlyWhatIsInSightAndStaysWhereItIsScrolled) {
    receiveMails(400);
    Ways::mailbox();
    pass(1);
    Node& view = find("ScrollView_1");
    drag(view, {0, 300});
    EXPECT_FALSE(showsText("mail 1."));
    EXPECT_TRUE(showsText("mail 6."));
    CellList::of(view).jumpToEnd();
    EXPECT_LT(view.children().size(), 8u);
    tap(within(rowWith(view, "mail 400."), "Image_xuanzhong"));
    pass(1);
    EXPECT_TRUE(showsText("mail 400.")) << "opening it has filled the list again";

    tap("Node_detail/Button_sure");
    ASSERT_THAT(sent<wire::CGetMailReward>(), SizeIs(1));
    EXPECT_THAT(sent<wire::CGetMailReward>()[0].mail_ids(), ElementsAre(400));
}

TEST_F(ScreenToolkitTest, CellsStandWhereTheirShapeSays) {
    struct Case {
        ScrollView::Direction direction;
        ListShape shape;
        int index;
        Vec2 middle;  // in the view, once the cell is in sight
    };
    using enum ScrollView::Direction;
    const Case cases[] = {
        {vertical, {.cell = {100, 100}, .gap = 20}, 4, {200, 130}},  // three fit side by side
        {vertical, {.cell = {100, 100}, .margin = 10, .across = 2}, 19, {250, 60}},
        {horizontal, {.cell = {150, 100}, .across = 2}, 7, {325, 100}},
        {vertical, {.across = 1, .lengthOf = [](int index) { return 40.0 * (index + 1); }}, 2, {200, 120}},
    };
    for (const auto& [direction, shape, index, middle] : cases) {
        auto& view = add<ScrollView>();
        view.setDirection(direction);
        view.setSize({400, 300});
        const auto tag = [](const LayoutMap& cell, int entry) { cell.root->setTag(entry); };
        const LayoutMap cell = fillGrid(view, "ItemIcon", std::vector(20, 7), tag, shape).bringIntoSight(index);
        ASSERT_TRUE(cell) << index;
        EXPECT_EQ(cell.root->worldPosition(), middle) << index;
        fillGrid(view, "ItemIcon", std::vector<int>(), tag, shape).jumpToEnd();
        EXPECT_THAT(view.children(), IsEmpty());
    }
}

// ---- events, requests and replies ----

TEST_F(ScreenToolkitTest, WhateverAScreenListensToIsHeardWhileItStands) {
    std::string heard;
    const auto screen = make<ScreenLayer>();
    for (const char who : {'a', 'b'}) {  // two listeners, as of a base class and its screen
        listenTo(*screen, QvEvent::ChangeName, [&heard, who] { heard += who; });
        onReply<wire::SSetGuide>(*screen, [&heard, who](const auto&) { heard += who; });
    }
    const auto tell = [this] {
        QvEventCenter->DispichEvent(QvEvent::ChangeName);
        receive(wire::SSetGuide());
    };
    tell();
    loop.scene()->addChild(screen);
    tell();
    screen->removeFromParent();
    tell();
    EXPECT_EQ(heard, "abab");
}

TEST_F(ScreenToolkitTest, ScreensHearAReplyAfterItsHandlerAndARefusalIsToldOnce) {
    std::vector<std::string> heard;
    Node &one = add<Node>(), &other = add<Node>();
    for (Node* screen : {&one, &other})
        onSuccess<wire::SSetName>(*screen, [&] { heard.push_back(RoleData->player_info.name); });
    ModelsManager->init();  // the handlers register last, and are still called first
    server.silent = true;
    const auto rename = [&](const char* name, int ret) {
        wire::CSetName request;
        request.set_name(name);
        NetEngine->sendMessage(request);
        wire::SSetName reply;
        reply.set_ret(ret);
        receive(reply);
    };
    rename("Bori", wire::SUCCESS);
    rename("Taken", wire::NAME_TAKEN);
    EXPECT_THAT(dialogs, SizeIs(1));
    one.removeFromParent();
    rename("Kong", wire::SUCCESS);
    other.removeFromParent();
    rename("Dubu", wire::SUCCESS);
    EXPECT_THAT(heard, ElementsAre("Bori", "Bori", "Kong"));
    EXPECT_EQ(RoleData->player_info.name, "Dubu");
}

TEST_F(ScreenToolkitTest, WhileAnAnswerIsAwaitedNoFingerSendsAnotherRequest) {
    receiveMails(2);
    MailData->mail_list[1].status = MailDataModule::claimed;
    Ways::mailbox();
    pass(1);
    const Vec2 claim = middleOf("Button_sure");
    loop.dispatcher.fingerDown(1, middleOf("Button_cancel"));
    for (int taps = 0; taps < 2; ++taps) {
        loop.dispatcher.fingerDown(0, claim);
        loop.dispatcher.fingerUp(0);
    }
    loop.dispatcher.fingerUp(1);
    pass(1);
    EXPECT_THAT(sent<wire::CGetMailReward>(), SizeIs(1));
    EXPECT_THAT(sent<wire::CDelMails>(), IsEmpty());

    tap("Button_cancel");
    EXPECT_THAT(sent<wire::CDelMails>(), SizeIs(1));
}

TEST_F(ScreenToolkitTest, WhatNoHonestServerSendsIsCutBeforeAnybodyReadsIt) {
    constexpr int most = std::numeric_limits<int>::max();
    wire::SMailList mails;
    for (int id = 0; id < 20000; ++id) mails.add_mail_list()->set_mail_id(most - id);
    wire::MailInfo& worst = *mails.mutable_mail_list(0);
    worst.set_time(std::numeric_limits<std::int64_t>::min());
    for (int i = 0; i < 20000; ++i) worst.mutable_context()->append("가");
    for (int i = 0; i < 1000; ++i) worst.add_rewards();
    receive(mails);
    wire::SNewMail oneMore;
    oneMore.mutable_mail_info()->set_mail_id(1);
    receive(oneMore);
    EXPECT_THAT(MailData->mail_list, SizeIs(5000));
    const auto& kept = MailData->mail_list[0];
    EXPECT_EQ(kept.mail_id, most) << "a key is no amount";
    EXPECT_TRUE(kept.context.size() < 20000 && kept.context.ends_with("가"));
    EXPECT_THAT(kept.rewards, SizeIs(200));
    Ways::mailbox();  // the mailbox calculates with the mails' times, and the sanitizer would report an overflow

    wire::SNewPet pet;
    pet.mutable_pet_data()->set_level(most);
    EXPECT_TRUE(cutToBounds(pet));
    EXPECT_EQ(pet.pet_data().level(), 10'000);
    EXPECT_FALSE(cutToBounds(pet));

    Ways::recipeBook();
    wire::SChangeMenuLevel nothing;
    receive(nothing);
    nothing.mutable_menu_datas();
    receive(nothing);
    EXPECT_FALSE(MenuData->findMenu(0));
}

// ---- prices and countdowns ----

TEST_F(ScreenToolkitTest, APriceFollowsThePurseAndLeadsToTheShopWhenItIsTooHigh) {
    auto& label = add<Label>();
    const Color own = label.style().color;
    RoleData->player_info.gold = 1199;
    const Price price{PROP_GOLD_ID, 1200};
    showPrice(label, {PROP_GOLD_ID, 5000});
    showPrice(label, price);
    EXPECT_EQ(label.text(), "1,200");
    EXPECT_FALSE(label.style().color == own);

    std::vector<int> tabs;
    const Offer shop(Ways::giftShop, [&](int tab) { tabs.push_back(tab); });
    EXPECT_FALSE(checkPrice(price));
    dialogs.at(0).callback(true);
    EXPECT_THAT(tabs, ElementsAre(LB_PINK));
    EXPECT_FALSE(checkPrice({PROP_ZELK_COIN_ID, 1}));
    EXPECT_THAT(toasts, SizeIs(1)) << "badges are not for sale";

    ++RoleData->player_info.gold;
    QvEventCenter->DispichEvent(QvEvent::GCEchange);
    EXPECT_TRUE(label.style().color == own);
    EXPECT_TRUE(checkPrice(price));
}

TEST_F(ScreenToolkitTest, ACountdownFollowsTheServersClockAndEndsOnce) {
    auto& label = add<Label>();
    int ends = 0;
    showCountdown(label, ServerTime->getTime() + 5, [&] { ends += 100; });
    showCountdown(label, ServerTime->getTime() + 3700, [&] { ++ends; });
    EXPECT_EQ(label.text(), "01:01:40");
    step(0.25, 3600);  // the device has slept
    EXPECT_EQ(label.text(), "00:01:40");
    ServerTime->setTime(ServerTime->getTime() + 500);
    pass(2);
    EXPECT_EQ(label.text(), "00:00:00");
    EXPECT_EQ(ends, 1);
}

}  // namespace
