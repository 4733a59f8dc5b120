#include "app/PayUI/Purchase.h"
#include "Shopping.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/MailData.h"
#include "app/texts/ShopTexts.h"
#include "engine/net/Http.h"
#include "rules/Ids.h"
#include "server/payments.h"
#include "server/world.h"

using namespace engine;
using namespace testing;

namespace {

struct Paying : Shopping {
    using Shopping::Shopping;
    void storeAnswers(int result) { platform.call("onSDKPayResult", Value::Map{{"payResult", result}}); }
    void storeReportsToServer() {
        const Value& order = orders.back();
        bookOrder(server.world(), {RoleData->server_id, order["user_id"].text(), order["orderID"].text(),
                                   static_cast<int>(order["productId"].integer())});
        settle();
    }
};
struct PayingInChina : Paying {
    PayingInChina() : Paying({.edition = Country::China}) {}
};
struct PayingInJapan : Paying {
    PayingInJapan() : Paying({.edition = Country::Japan}) {}
};

TEST_F(Paying, OnlyTheFirstPurchaseOfAProductIsDoubled) {
    tap("Button_pay");
    EXPECT_TRUE(showsText(Language->payui.test_doubles_first));
    tapProduct(2);
    EXPECT_THAT(dialogs, ElementsAre(Language->payui.frist_pay_hint));
    agree();
    EXPECT_EQ(text("PayScreen/Text_pinknum"), "1,020");
    EXPECT_EQ(findAll("PayScreen/Image_double").size(), 5u);
    tapProduct(2);
    settle();
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 1530);
    EXPECT_THAT(toasts, ElementsAre(Language->payui.pay_success_hint(1020), Language->payui.pay_success_hint(510)));
    EXPECT_EQ(dialogs.size(), 1u);
    for (const int product : {0, 1, 3, 4, 5}) tapProduct(product), agree();
    EXPECT_TRUE(showsText(Language->payui.test_is_free)) << "no first purchase is left to be doubled";

    tap("PayScreen/Button_pinkadd");
    pass(1);
    tap("Button_guanbi");
    pass(1);
    EXPECT_FALSE(shows("PayScreen")) << "its own plus opened a second one";
}

struct PayingAbroad : Paying, WithParamInterface<Country> {
    PayingAbroad() : Paying({.edition = GetParam()}) {}
};

TEST_P(PayingAbroad, ShelfAndStoreNameTheMoneyOfTheEdition) {
    const bool japan = GetParam() == Country::Japan;
    const std::vector<std::string> yen{"370", "610", "1,220", "3,680", "6,100", "12,000"};
    const std::vector<std::string> yuan{"18", "30", "60", "186", "308", "618"};
    usePhone();
    tap("Button_pay");
    tapProduct(0);
    EXPECT_EQ(texts("PayScreen/Text_paynum_M"), japan ? yen : yuan);
    if (!japan) agree();
    EXPECT_EQ(orders.at(0)["money"].integer(), japan ? 370 : 18);
}
INSTANTIATE_TEST_SUITE_P(All, PayingAbroad, Values(Country::Japan, Country::China));

TEST_F(PayingInJapan, BothLegalNoticesStandOverTheShelf) {
    tap("Button_pay");
    pass(1);
    const double shelf = middleOf(*findAll("PayScreen/Image_prop").at(0)).y;
    for (const char* notice : {"Button_txt1", "Button_txt2"}) {
        EXPECT_GT(middleOf(notice).y, shelf) << notice;
        tap(notice);
        tap("Button_YES");
    }
}

TEST_F(PayingInJapan, OneOrderAtATimeIsBookedOnceThoughItsAnswerGetsLost) {
    int asked = 0;
    http.standIn = [&](const std::string& url, const auto& form) -> std::optional<HttpReply> {
        if (network.holdsRequests) return {};
        const HttpReply reply = server.answer(url, form);
        return ++asked == 1 ? HttpReply{} : reply;
    };
    tap("Button_pay");
    network.holdsRequests = true;
    tapProduct(0);
    tapProduct(1);
    tap("Button_guanbi");
    pass(1);
    network.holdsRequests = false;
    pass(1);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(record().info().pink_diamond(), 150);
    EXPECT_THAT(toasts, ElementsAre(Language->payui.bonus_is_mailed(150)));
    const auto isBonus = [](const auto& mail) {
        return std::ranges::count(mail.rewards, Reward{RW_PROP, PROP_PINK_DIAMOND_ID, 150}) > 0;
    };
    EXPECT_EQ(std::ranges::count_if(MailData->mail_list, isBonus), 1) << "no screen there tells of it";
    EXPECT_EQ(std::ranges::count_if(MailData->mail_list,
                                    [](const auto& mail) {
                                        return std::ranges::count(mail.rewards, int{RW_HERO}, &Reward::reward_type) > 0;
                                    }),
              1)
        << "the reward of the first purchase";
    EXPECT_THAT(dialogs, IsEmpty());
}

TEST_F(PayingInJapan, AFailedTestPurchaseSaysWhyAndFreesTheButtons) {
    const std::pair<HttpReply, std::string> cases[] = {
        {{.status = 200, .body = R"({"ret":3,"msg":"closed"})"}, "closed"},
        {{.status = 200, .body = "<html>"}, "msg is nil"},
        {{}, Language->payui.no_answer},
    };
    tap("Button_pay");
    for (const auto& [reply, word] : cases) {
        http.standIn = [reply = reply](const auto&, const auto&) { return std::optional(reply); };
        dialogs.clear();
        tapProduct(0);
        tap("Button_OK");
        EXPECT_THAT(dialogs, ElementsAre(HasSubstr(word)));
    }
    EXPECT_THAT(toasts, IsEmpty());
}

TEST_F(PayingInJapan, AReleasedBuildNeverBuysForNothing) {
    platform.globals["info"]["key"] = "released";
    tap("Button_pay");
    for (int attempt = 0; attempt < 2; ++attempt) {
        tapProduct(0);
        tap("Button_OK");
    }
    EXPECT_THAT(dialogs, ElementsAre(Language->pay_not_oepn, Language->pay_not_oepn)) << "a desktop has no store";
    EXPECT_EQ(record().info().pink_diamond(), 0);
}

TEST_F(Paying, TheStoreGetsOneOrderAtATimeAndACancelledOneFreesTheButtons) {
    usePhone();
    tap("Button_pay");
    tap("CheckBox_propshop");
    tapProduct(3);
    tap("Button_buy");
    tap("Button_NO");
    EXPECT_THAT(dialogs, ElementsAre(Language->payui.tourist_pay_title));
    EXPECT_THAT(orders, IsEmpty());

    const auto isOffered = [this] {
        const auto before = orders.size();
        tap("Button_buy");
        pass(0.5);
        if (shows("Button_YES")) agree();
        return orders.size() > before;
    };
    ASSERT_TRUE(isOffered());
    EXPECT_THAT(orders.back()["orderID"].text(), MatchesRegex("1_" + RoleData->user_id + "_[0-9]+_204_[0-9]+"));
    EXPECT_FALSE(isOffered());
    storeAnswers(2);
    EXPECT_TRUE(isOffered());
    storeAnswers(0);
    EXPECT_FALSE(isOffered()) << "paid, but not yet delivered";
    storeReportsToServer();
    EXPECT_EQ(text("Text_limit"), Language->payuikorea.buy_times(1));
    pass(3);
    EXPECT_TRUE(isOffered());
}

TEST_F(PayingInChina, OpeningTheShopAnewFreesItFromAStoreThatNeverAnswers) {
    usePhone();
    const std::string questions[] = {Language->payui.frist_pay_hint, Language->payui.still_on_its_way};
    for (std::size_t times = 0; times < 2; ++times) {
        tap("Button_pay");
        EXPECT_FALSE(showsText(Language->payui.test_doubles_first));
        EXPECT_EQ(findAll("PayScreen/Image_double").size(), 6 - times) << "only the first one will be doubled";
        tapProduct(0);
        agree();
        tapProduct(0);
        EXPECT_THAT(std::exchange(dialogs, {}), ElementsAre(questions[times]));
        EXPECT_EQ(orders.size(), times + 1);
        EXPECT_THAT(std::exchange(toasts, {}), ElementsAre(Language->payui.not_decided_yet));
        tap("Button_guanbi");
        pass(1);
    }
    for (; !orders.empty(); orders.pop_back()) storeReportsToServer();
    EXPECT_EQ(record().info().pink_diamond(), 450);
    EXPECT_THAT(toasts, ElementsAre(Language->payui.pay_success_hint(300), Language->payui.pay_success_hint(150)))
        << "wherever the player is by then";
}

TEST_F(PayingInChina, WhatMayHaveBeenPaidForIsNeitherDoubledAgainNorForgotten) {
    const auto hints = Language->payui;
    const auto order = [this](std::size_t cell) {
        dialogs.clear();
        tapProduct(cell);
        agree();
        return dialogs.at(0);
    };
    usePhone();
    tap("Button_pay");
    EXPECT_EQ(order(1), hints.frist_pay_hint);
    storeAnswers(3);
    storeAnswers(1);
    EXPECT_EQ(order(1), hints.frist_pay_hint) << "the store has refused it in the end";
    storeAnswers(2);

    EXPECT_EQ(order(0), hints.frist_pay_hint);
    storeAnswers(0);
    storeAnswers(1);  // belongs to no order, and must be ignored
    restartClient();
    usePhone();
    tap("Button_pay");
    EXPECT_EQ(findAll("PayScreen/Image_double").size(), 5u);
    EXPECT_EQ(order(0), hints.still_on_its_way);
    storeAnswers(2);
    EXPECT_EQ(order(0), hints.still_on_its_way) << "only the second one was given up";
    storeAnswers(2);
    tap("Button_guanbi");
    pass(1);
    jump(day + minute);
    tap("Button_pay");
    EXPECT_EQ(findAll("PayScreen/Image_double").size(), 6u) << "it was never paid for";
}

TEST_F(PayingInChina, TwoChannelsMayNameTheirAccountsAlike) {
    const Account other{1, PlatformLogin::publisher_a, RoleData->user_id, ""};
    server.happen(join("다른 가게").id, [&](Visit& visit) { visit.game.players.open(other, visit.player_id); });
    usePhone();
    tap("Button_pay");
    tapProduct(0);
    agree();
    storeReportsToServer();
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 300);
}

TEST_F(PayingInChina, TheSameOrderedTwiceWithinASecondIsTwoOrders) {
    usePhone();
    for (std::size_t count = 0; count < 9; ++count) {
        Purchase::start(ConfigData->st_pay.at(1));
        storeAnswers(0);
        Purchase::stopWaiting();
        if (count) EXPECT_NE(orders.at(count)["orderID"].text(), orders.at(count - 1)["orderID"].text());
    }
}

TEST_F(PayingInChina, WhatComesWhileTheGameSleepsBehindTheStoresScreenIsToldOnce) {
    usePhone();
    for (const bool wakesUp : {true, false}) {
        tap("Button_pay");
        tapProduct(wakesUp);
        agree();
        toasts.clear();
        server.advance(minute);
        const Value& order = orders.back();
        bookOrder(server.world(), {RoleData->server_id, order["user_id"].text(), order["orderID"].text(),
                                   static_cast<int>(order["productId"].integer())});
        if (wakesUp) pass(11);
        EXPECT_EQ(toasts.size(), wakesUp);
        restartClient();
        usePhone();
        EXPECT_EQ(std::ranges::count(MailData->mail_list, translated("결제하신 상품이 도착했어요"),
                                     &MailDataModule::Mail::title),
                  !wakesUp);
    }
}

TEST_F(Paying, ACardThatWasPaidForTwiceRunsTwiceAsLongAndTheMailTellsWhoWasAway) {
    const auto order = [this, server_id = RoleData->server_id, user_id = RoleData->user_id](int number) {
        return bookOrder(server.world(), {server_id, user_id, std::to_string(number), 200})->booked;
    };
    EXPECT_TRUE(order(1));
    settle();
    endClient();
    EXPECT_TRUE(order(2));
    EXPECT_TRUE(order(2)) << "the same again";
    restartClient();
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 800);
    EXPECT_EQ(std::ranges::count(MailData->mail_list, "결제하신 상품이 도착했어요", &MailDataModule::Mail::title), 1);
    for (const auto& [away, left] : {std::pair(0, 59), {40, 19}, {19, 0}}) {
        endClient();
        server.advance(away * day);
        restartClient();
        EXPECT_EQ(DyPay->PayDatas.at(200).month_card_day, left);
    }
}

TEST_F(Paying, TheMonthCardPaysThirtyDaysAlsoThoseAway) {
    const auto mailed = [] {
        std::int64_t diamonds = 0;
        for (const auto& mail : MailData->mail_list) {
            for (const Reward& reward : mail.rewards)
                diamonds += reward.item_id == PROP_PINK_DIAMOND_ID ? reward.number : 0;
        }
        return diamonds;
    };
    tap("Button_pay");
    tap("CheckBox_propshop");
    tapProduct(0);
    for (int taps = 0; taps < 2; ++taps) {
        tap("Button_buy");
        pass(1);
    }
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 400);
    EXPECT_EQ(text("Text_limit"), Language->persentui.persent_limitation_shop[3](0));
    EXPECT_EQ(mailed(), 120);

    for (const auto& [away, days] : {std::pair(3, 4), {0, 4}, {26, 30}}) {
        endClient();
        server.advance(away * day);
        restartClient();
        EXPECT_EQ(mailed(), days * 120);
        EXPECT_EQ(DyPay->isBuyMonthCard(200), days < 30);
    }
    const auto before = mailed();
    jump(day);
    settle();
    EXPECT_LE(mailed(), before);
}

}  // namespace
