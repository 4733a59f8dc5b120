#include <fstream>
#include <nlohmann/json.hpp>
#include <random>

#include "Editions.h"
#include "Shopping.h"
#include "activity.pb.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/ShopData.h"
#include "app/PayUI/Purchase.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Ways.h"
#include "app/events/ActivityEvents.h"
#include "app/net/ErrorText.h"
#include "app/net/NetEngine.h"
#include "app/public/QvFileUtils.h"
#include "app/public/ServerTime.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/MarketTexts.h"
#include "app/texts/RestaurantTexts.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "error_message.pb.h"
#include "rules/formulas/SignIn.h"
#include "server/activities_save.pb.h"
#include "server/boards.h"
#include "server/missions.h"
#include "server/newplayer.h"
#include "server/payments.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/sign_save.pb.h"
#include "server/world.h"
#include "shop.pb.h"

using namespace engine;
using namespace testing;
using nlohmann::json;

namespace {

constexpr int smallProduct = 1, middleProduct = 3;  // 150 and 510 diamonds

// Every test begins on a Wednesday at noon.
struct Activities : Shopping {
    explicit Activities(Country edition = Country::Korea)
        : Shopping({.edition = edition, .player = [](save::Player& player) {
                        player.mutable_info()->set_pink_diamond(1000);
                        player.mutable_info()->set_gold(30000);
                    }}) {}

    void openHub() {
        tap("Button_activity");
        waitFor("Tab_13");
        settle();
    }
    void openTab(int type) {
        if (!shows("ActivityLayer")) openHub();
        tap("Tab_" + std::to_string(type));
        settle();
    }
    void closeHub() { tap("ActivityLayer/Button_guanbi"); }
    void tapAndSettle(const Target& target) {
        tap(target);
        settle();
    }
    static Target row(std::string_view widget) { return "Node_pages/ScrollView_1/" + std::string(widget); }

    // The store confirms a purchase now. `ordered` is the time at which the player ordered it.
    void payFor(int product_id, std::int64_t ordered = 0) {
        const std::string order_id = formatted("{}_{}", ++orderCount, ordered);
        bookOrder(server.world(), {RoleData->server_id, RoleData->user_id, order_id, product_id});
        settle();
    }
    void spend(int prop_id, int amount) {
        server.happen(playerId(), [=](Visit& visit) { pay(visit, prop_id, amount); });
        settle();
    }
    void sell(int dishes) {
        server.happen(playerId(), [=](Visit& visit) {
            for (int dish = 0; dish < dishes; ++dish) visit.tell(happened::DishSold{20001, 200, 100});
        });
        settle();
    }
    void growRestaurant() {
        editRecord([](save::Player& player) { player.mutable_restaurant()->set_level(4); });
    }
    static int idOf(int type) { return DyActivity->isActivityOpen(type); }
    static bool hasMail(std::string_view part) {
        return std::ranges::any_of(MailData->mail_list,
                                   [=](const auto& mail) { return mail.context.find(part) != std::string::npos; });
    }

    void claimPrize(const std::string& title) {
        const auto mail = std::ranges::find(MailData->mail_list, title, &MailDataModule::Mail::title);
        ASSERT_NE(mail, MailData->mail_list.end());
        const auto found = std::ranges::find(mail->rewards, RW_PROP, &Reward::reward_type);
        ASSERT_NE(found, mail->rewards.end());
        const Reward prize = *found;
        const auto before = owned(prize.item_id);
        tap("Button_mail");
        tapAndSettle("Button_sure");
        EXPECT_GE(owned(prize.item_id), before + prize.number);
    }

    // From now on, `change` gets each answer of the activity server before the client does.
    void tamper(std::function<void(const std::string& url, HttpReply&)> change) {
        http.standIn = [this, change](const std::string& url, const auto& form) {
            HttpReply reply = server.answer(url, form);
            if (url.find("ClientActivity") != url.npos) change(url, reply);
            return reply;
        };
    }

    int orderCount = 0;
};

struct ActivitiesOfEdition : Activities, WithParamInterface<Country> {
    ActivitiesOfEdition() : Activities(GetParam()) {}
};

TEST_P(ActivitiesOfEdition, EveryKindThatItHasOpens) {
    const Edition& edition = editionOf(GetParam());
    const struct {
        int type;
        const char* sign;
        bool offered = true;
    } kinds[] = {
        {TIME_CHAPTER, "Text_goldNum"},
        {ASSIGN_CHAPTER, "Button_reward"},
        {MARK_DISCOUNT, "Text_limit_M"},
        {TIME_RECRUIT, "Image_desc1"},
        {LIMIT_MISSION, "TimeBar"},
        {PROP_EXCHANGE, "Button_exchange"},
        {SPECIAL_OFFER, "Button_buy1"},
        {SINGLE_PAY, "Text_2_M"},
        {TOTAL_CONSUME, "Text_2_M"},
        {TOTAL_PAY, "Text_2_M"},
        {PAY, "Text_costnum_M"},
        {RANK_REWARD, "Text_name1_M", edition.hasWeeklyContest},
        {PUBLIC_BETA, "Text_paynum_M", edition.hasOpeningRebate},
        {EVERY_DAY_SIGN, "Image_fullreward", edition.signsInByMonth},
        {SEVEN_DAY_SIGN, "FileNode_day1", edition.signsInAmongEvents},
    };
    openHub();
    for (const auto& [type, sign, offered] : kinds) {
        ASSERT_EQ(shows("Tab_" + std::to_string(type)), offered) << type;
        if (!offered) continue;
        openTab(type);
        EXPECT_TRUE(shows(std::string("Node_pages/") + sign)) << type;
    }
    EXPECT_THAT(toasts, Not(Contains(Language->not_open)));
    closeHub();
    EXPECT_FALSE(shows("ActivityLayer"));
}

TEST_P(ActivitiesOfEdition, FilesSpeakItsLanguageAndKeepItsDays) {
    const std::string stored = DyActivity->getJsonFullName(idOf(TIME_CHAPTER));
    json foreign = json::parse(files.read(stored));
    foreign["body"]["desc"] = "left by another edition";
    files.write(stored, foreign.dump());
    settings.set("activityEdition", "Elsewhere");
    restartClient();
    openTab(TIME_CHAPTER);
    EXPECT_EQ(text("Node_pages/Text_desc_M"),
              translated("마을 온실에는 벚꽃이 일 년 내내 피어요! 손님들이 달콤한 요리를 찾아요."));
    EXPECT_EQ((DyActivity->actives.at(idOf(TIME_CHAPTER)).start_time + ServerTime->getTimeZoneDelta()) % 86400, 0);
    EXPECT_EQ(DyActivity->getJsonData(idOf(TIME_CHAPTER))->startTime,
              DyActivity->actives.at(idOf(TIME_CHAPTER)).start_time);
}
INSTANTIATE_TEST_SUITE_P(All, ActivitiesOfEdition, ValuesIn(eachEdition()));

struct ActivitiesOnScreen : Shopping, WithParamInterface<Size> {
    ActivitiesOnScreen() : Shopping({.screen = GetParam()}) {}

    Rect boxOf(const Target& target) {
        const Node& node = find(target);
        return node.toWorld().apply(node.area());
    }
};

TEST_P(ActivitiesOnScreen, BoardAndBubbleKeepClearOfTabsBarAndEdges) {
    Ways::activities(TOTAL_PAY);
    waitFor("Node_pages/Image_desc");
    const double tabs = boxOf("Tab_1").right(), bar = boxOf("ActivityLayer/Image_top").y;
    for (const char* part : {"Node_pages/Image_bg", "Node_pages/Image_desc"}) {
        const Rect box = boxOf(part);
        EXPECT_TRUE(box.x > tabs && box.right() < GetParam().width && box.y > 0 && box.top() <= bar) << part;
    }
}
INSTANTIATE_TEST_SUITE_P(All, ActivitiesOnScreen, Values(Size{1560, 720}, Size{1200, 720}, Size{1200, 900}));

TEST_F(Activities, PaymentsEarnTheirTiersInAnyOrder) {
    openTab(TOTAL_PAY);
    EXPECT_FALSE(shows(row("Button_get")));
    tap(row("Button_goto"));
    tapProduct(middleProduct - 1);
    agree();
    tap("Button_guanbi");
    waitUntilGone("PayScreen");
    const auto tickets = owned(ITEM_SUMMON_TICKET);
    tapAndSettle(*findAll(row("Button_get")).at(1));
    EXPECT_EQ(owned(ITEM_SUMMON_TICKET), tickets + 1);
    EXPECT_EQ(findAll(row("Button_get")).size(), 1u);
    EXPECT_THAT(texts(row("Text_jindu1_M")), ElementsAre("150", "500", "510", "510", "510"));

    openTab(SINGLE_PAY);
    for (int time = 0; time < 3; ++time) payFor(middleProduct);
    for (int time = 0; time < 2; ++time) tapAndSettle(row("Button_get"));
    EXPECT_EQ(owned(ITEM_SUMMON_TICKET), tickets + 3);
    EXPECT_FALSE(shows(row("Button_get"))) << "it pays twice, and a larger payment earns no smaller tier";
    EXPECT_TRUE(shows(row("Image_complete")));
}

TEST_F(Activities, WhatWasEarnedAndNotClaimedComesByMailWhenTheRoundIsOver) {
    payFor(middleProduct);  // reaches two tiers of the total, and one for a single payment
    payFor(204);            // a pack, which counts as much as it cost
    spend(PROP_PINK_DIAMOND_ID, 300);
    openTab(TOTAL_PAY);
    EXPECT_THAT(texts(row("Text_jindu1_M")), ElementsAre("150", "500", "760", "760", "760"));
    tapAndSettle(row("Button_get"));
    closeHub();

    const auto mailed = [](int prop_id) {
        std::int64_t sum = 0;
        for (const auto& mail : MailData->mail_list) {
            if (mail.title != translated("행사 선물을 두고 가셨어요")) continue;
            EXPECT_LE(mail.rewards.size(), 5u);
            for (const Reward& prize : mail.rewards) sum += prize.item_id == prop_id ? prize.number : 0;
        }
        return sum;
    };
    jumpTo({2024, 5, 20, 0, 0, 5});
    pass(2);
    EXPECT_EQ(mailed(PROP_GOLD_ID), 20000 + 40000) << "for what was spent";
    endClient();
    server.advance(20 * day);
    restartClient();
    EXPECT_EQ(mailed(PROP_GOLD_ID), 20000 + 40000 + 60000);
    EXPECT_EQ(mailed(ITEM_SUMMON_TICKET), 1 + 1 + 1);
    restartClient();
    EXPECT_EQ(mailed(ITEM_SUMMON_TICKET), 3) << "once";
}

TEST_F(Activities, WhoPaysInTimeHasHisRewardThoughTheStoreConfirmsItLater) {
    const auto prizes = [] {
        return std::ranges::count(MailData->mail_list, translated("행사 선물을 두고 가셨어요"),
                                  &MailDataModule::Mail::title);
    };
    payFor(smallProduct);
    jumpTo({2024, 5, 26, 23, 59, 50});
    settle();
    const std::int64_t inTime = server.now();
    jumpTo({2024, 5, 27, 9});
    settle();
    restartClient();
    const auto before = prizes();
    payFor(middleProduct, inTime);
    ASSERT_EQ(prizes(), before + 1);
    EXPECT_THAT(MailData->mail_list,
                Contains(Field(&MailDataModule::Mail::rewards, ElementsAre(Reward{RW_PROP, ITEM_SUMMON_TICKET, 1},
                                                                           Reward{RW_PROP, PROP_BLUE_DIAMOND_ID, 50},
                                                                           Reward{RW_PROP, PROP_GOLD_ID, 60000}))))
        << "the total's second tier, without the first";
    restartClient();
    EXPECT_EQ(prizes(), before + 1);
    openTab(TOTAL_PAY);
    EXPECT_THAT(texts(row("Text_jindu1_M")), Each("0")) << "the next round counts it no second time";
}

TEST_F(Activities, APurchaseIsCountedOnceWhoeverTellsOfItFirst) {
    openTab(SINGLE_PAY);
    payFor(smallProduct);
    const auto& counts = DyActivity->progress[idOf(SINGLE_PAY)].tiers[150];
    usePhone();
    wire::SPaySuccess paid;
    paid.mutable_pay_data()->set_product_id(smallProduct);
    wire::SUpdateOnePay counted;
    counted.set_active_id(idOf(SINGLE_PAY));
    counted.add_dest_datas()->set_id(150);
    for (const int times : {2, 3}) {
        Purchase::start(ConfigData->st_pay.at(smallProduct));
        counted.mutable_dest_datas(0)->set_cur_num(times);
        server.happen(playerId(), [&](Visit& visit) { visit.push(paid); });
        settle();
        EXPECT_EQ(counts.cur_num, times);
        server.happen(playerId(), [&](Visit& visit) { visit.push(counted); });
        settle();
        EXPECT_EQ(counts.cur_num, times);
    }
}

TEST_F(Activities, TheNewPlayersPackCountsSevenDaysAndWaitsForItsClaims) {
    payFor(smallProduct);
    EXPECT_TRUE(shows("Image_activity_tip"));
    payFor(smallProduct);
    jumpTo({2024, 5, 22, 11, 59, 50});
    const std::int64_t inTime = server.now();
    openTab(PAY);
    tap("Button_right");
    ASSERT_TRUE(shows("Button_left"));
    jumpTo({2024, 5, 22, 12, 0, 1});
    pass(1);
    EXPECT_FALSE(shows("Button_left")) << "back to the first that can be claimed";
    closeHub();
    payFor(middleProduct);
    payFor(smallProduct, inTime);
    EXPECT_EQ(DyActivity->residentPayCharge, 450);
    restartClient();
    EXPECT_TRUE(shows("Image_activity_tip"));
    openTab(PAY);
    EXPECT_EQ(text("Text_costnum_M"), "450");
    EXPECT_EQ(text("Page_1/Text_time"), "00:00:00");

    for (int turn = 0; turn < 2; ++turn) tap("Button_right");
    tap("Page_3/Button_goto");
    EXPECT_EQ(toasts.back(), Language->activityui.pack_is_over) << "nobody pays for a tier that is out of reach";
    tap("Button_left");
    tapAndSettle("Page_2/Button_get");
    EXPECT_TRUE(shows("Image_tip_1000")) << "the first tier still waits";
    restartClient();
    openTab(PAY);
    const auto scrolls = owned(ITEM_UNIQUE_SKILL);
    tapAndSettle("Page_1/Button_get");
    EXPECT_EQ(owned(ITEM_UNIQUE_SKILL), scrolls + 20);
    closeHub();
    EXPECT_FALSE(shows("Image_activity_tip"));
    openHub();
    EXPECT_FALSE(shows("Tab_1000"));
}

TEST_F(Activities, KoreaSignsInHere) {
    ASSERT_TRUE(DyPersent->isOpenMainSign() && DyPersent->getLBSignRedPoint(true));
    for (const int type : {EVERY_DAY_SIGN, SEVEN_DAY_SIGN}) {
        openTab(type);
        tapAndSettle("Button_sign");
        restartClient();
    }
    EXPECT_FALSE(DyPersent->isOpenMainSign());
    EXPECT_FALSE(DyPersent->getLBSignRedPoint(true));

    server.happen(playerId(), [](Visit& visit) {
        auto& days = *visit.saved<save::SignInMonth>().mutable_days();
        for (const int signedOn = days.at(0); days.size() < signin::fullRewardDays;) days.Add(signedOn);
    });
    jumpTo({2024, 6, 1, 9, 0, 0});
    for (int entries = 0; entries < 2; ++entries) {
        restartClient();
        const auto brings = [](const auto& mail) { return std::ranges::count(mail.rewards, 300'000, &Reward::number); };
        EXPECT_EQ(std::ranges::count_if(MailData->mail_list, brings), 1) << "the reward for the whole month";
    }
}

TEST_F(Activities, TheRebateIsPaidOnce) {
    const auto& words = Language->activityui.activity_Public;
    openTab(PUBLIC_BETA);
    tap("Button_get");
    EXPECT_EQ(toasts.back(), words.not_pay_toTime);

    std::ofstream(server.world().settings.data / "beta_payments.json")
        << json{{std::to_string(playerId()), 20}, {"7", 5}};
    restartClient();
    openTab(PUBLIC_BETA);
    tapAndSettle("Button_get");
    tapAndSettle("Button_get");
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 1300);
    EXPECT_EQ(toasts.back(), Language->activityui.activity_Public.get_reward_again);
}

TEST_F(Activities, AnOfferSellsUpToItsLimitAndCountsAsSpending) {
    openTab(SPECIAL_OFFER);
    const auto tickets = owned(ITEM_SUMMON_TICKET);
    tap("Card_2/Button_buy1");
    for (int time = 0; time < 3; ++time) pass(0.5), tapQuickly("Button_buy", 3), settle();
    EXPECT_EQ(toasts.back(), Language->activityui.activity_Specials.buy_max_num);
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 1000 - 2 * 120);
    EXPECT_EQ(owned(ITEM_SUMMON_TICKET), tickets + 2 * 20);
    EXPECT_EQ(text("Card_2/Text_buynum_M"), "0");

    restartClient();
    openTab(SPECIAL_OFFER);
    EXPECT_EQ(text("Card_2/Text_buynum_M"), "0");
    openTab(TOTAL_CONSUME);
    EXPECT_THAT(texts(row("Text_jindu1_M")), Contains("240"));
    const auto gold = owned(PROP_GOLD_ID);
    tapAndSettle(row("Button_get"));
    EXPECT_EQ(owned(PROP_GOLD_ID), gold + 20000);
    EXPECT_TRUE(shows(row("Image_complete")));
}

TEST_F(Activities, TheCarouselFollowsTheFingerAndRestsOnACard) {
    openTab(SPECIAL_OFFER);
    const Vec2 middle = middleOf("Card_2/Image_icon");
    const double card = find("Card_2").worldPosition().x;
    holdAt(middle, frame, [&] {
        Loop::current()->dispatcher.fingerMoved(0, middle + Vec2{-100, 30});
        EXPECT_NEAR(find("Card_2").worldPosition().x, card - 100, 0.01);
    });
    EXPECT_NEAR(find("Card_2").worldPosition().x, card, 0.01);

    drag("Card_2/Button_buy1", {-200, 0});
    EXPECT_TRUE(shows("Card_3/Button_buy1"));
    tapAt(middleOf("Card_4/Image_icon"));
    EXPECT_TRUE(shows("Card_4/Button_buy1"));
    EXPECT_FALSE(shows("SpecialspurchaseLayer")) << "neither a drag on a button nor a tap on a side card buys";
    dragAt(middle, {-600, 0});
    EXPECT_NEAR(find("Card_5").worldPosition().x, card, 0.01);
    tapAt(middle);
    EXPECT_EQ(text("SpecialspurchaseLayer/Text_tittle_M"), text("Card_5/Text_tittle_M"));
}

TEST_F(Activities, AnExchangeTakesBothCosts) {
    openTab(PROP_EXCHANGE);
    give(PROP_FRIEND_POINT, -owned(PROP_FRIEND_POINT));
    toasts.clear();
    tapAndSettle("Button_exchange");
    EXPECT_THAT(toasts, IsEmpty());
    EXPECT_THAT(sent<wire::CDealerItem>(), IsEmpty());

    give(PROP_FRIEND_POINT, 45);
    const auto gold = owned(PROP_GOLD_ID), tickets = owned(ITEM_SUMMON_TICKET);
    tapAndSettle(*findAll("Button_exchange").at(1));
    EXPECT_EQ(owned(PROP_GOLD_ID), gold - 10000);
    EXPECT_EQ(owned(ITEM_SUMMON_TICKET), tickets + 1);
    EXPECT_EQ(text("Image_itemIconbg"), "x15");
    EXPECT_THAT(texts("Text_limitnum").at(0), StartsWith("5"));
    EXPECT_THAT(texts("Text_limitnum").at(1), StartsWith("2"));
}

struct ActivitiesInJapan : Activities {
    ActivitiesInJapan() : Activities(Country::Japan) {}
};

TEST_F(ActivitiesInJapan, AQuickTapIsNotTakenForTheWayThatHasComeUnderTheFinger) {
    payFor(smallProduct);
    openTab(TOTAL_PAY);
    tapQuickly(row("Button_get"), 4);
    EXPECT_FALSE(shows("PayScreen")) << "where he claimed stands the way to the shop now";
    tap(row("Button_goto"));
    tap("PayScreen/Button_guanbi");

    give(PROP_FRIEND_POINT, 500);
    openTab(PROP_EXCHANGE);
    const Vec2 place = middleOf("Button_exchange");
    for (int each = 0; each < 2; ++each) {
        tapAt(place);
        settle();
    }
    EXPECT_THAT(sent<wire::CDealerItem>(), SizeIs(2));
}

TEST_F(Activities, NobodyPaysForWhatHeHasForEver) {
    give(PROP_FRIEND_POINT, 500);
    give(PROP_BLUE_DIAMOND_ID, 500);
    openTab(PROP_EXCHANGE);
    const auto& exchanges = DyActivity->getJsonData(idOf(PROP_EXCHANGE))->exchanges;
    const ActivityFile::Exchange& icon = *std::ranges::find(
        exchanges, RW_ICON, [](const ActivityFile::Exchange& row) { return row.reward.reward_type; });
    server.happen(playerId(), [&](Visit& visit) { grant(visit, reward(icon.reward)); });
    settle();
    const auto points = owned(PROP_FRIEND_POINT);
    wire::CDealerItem request;
    request.set_id(icon.Id);
    NetEngine->sendMessage(request);
    settle();
    EXPECT_TRUE(showsText("이미 가지고 있어요")) << seen();
    EXPECT_EQ(owned(PROP_FRIEND_POINT), points);
}

TEST_F(Activities, LimitedMissionsComeAndGoWithTheirWindows) {
    sell(100);
    EXPECT_TRUE(shows("Image_activity_tip"));
    openTab(ASSIGN_CHAPTER);
    tap("Button_reward");
    EXPECT_TRUE(shows("Image_tip_12"));
    tapAndSettle(row("Button_get"));
    EXPECT_EQ(text("Image_itemIconbg"), "x10");
    EXPECT_FALSE(shows("Image_tip_12"));

    const auto listed = [] {
        std::set<int> ids;
        for (const auto& mission : MissionData->limitData) ids.insert(mission.mission_id());
        return ids;
    };
    EXPECT_THAT(listed(), ElementsAre(70001, 70002, 70003, 70004));
    jumpTo({2024, 5, 18, 0, 0, 5});
    pass(2);
    settle();
    EXPECT_THAT(listed(), ElementsAre(70001, 70003, 70004, 70005));
    server.happen(playerId(), [](Visit& visit) { finishMission(visit, 70003); });
    openTab(LIMIT_MISSION);
    network.holdsRequests = true;
    tap(row("Button_get"));
    jumpTo({2024, 5, 20, 0, 0, 5});  // a new round: its missions arrive before its file
    network.holdsRequests = false;
    pass(2);
    settle();
    EXPECT_EQ(dialogs.back(), error_message_string(wire::PRIZE_MAILED)) << "claimed too late, and not lost";
    EXPECT_THAT(MailData->mail_list,
                Contains(Field(&MailDataModule::Mail::rewards,
                               ElementsAre(Reward{RW_PROP, 59002, 20}, Reward{RW_PROP, PROP_BLUE_DIAMOND_ID, 20}))))
        << "without the points of the contest that has ended";
    tap("Button_OK");
    EXPECT_THAT(listed(), ElementsAre(70001, 70003, 70004));
    EXPECT_FALSE(MissionData->getOneMissionData(70001)->is_finsh()) << "a new round";
    openTab(LIMIT_MISSION);
    EXPECT_EQ(text("Image_itemIconbg"), "x0");
}

TEST_F(Activities, TheDotGoesOutWithARoundThatWasNotClaimed) {
    sell(100);
    ASSERT_TRUE(shows("Image_activity_tip"));
    jumpTo({2024, 5, 20, 0, 0, 5});
    pass(2);
    settle();
    EXPECT_FALSE(shows("Image_activity_tip"));
}

TEST_F(Activities, TheLimitedChapterTakesInWhoHasItsLevel) {
    const int before = RoleData->player_info.chapter_id;
    openTab(TIME_CHAPTER);
    tap("Button_goto");
    agree();
    EXPECT_EQ(toasts.back(), Language->activityui.activity_Chapter.arrive_ct_level(4));
    EXPECT_EQ(RoleData->player_info.chapter_id, before);
    growRestaurant();
    openTab(TIME_CHAPTER);
    tap("Button_goto");
    agree();
    EXPECT_EQ(record().restaurant().chapter_id(), 12);
    EXPECT_EQ(toasts.back(), Language->chapter.open_is_ok);
}

TEST_F(Activities, TheChapterContestIsPlayedRankedAndPaid) {
    openTab(ASSIGN_CHAPTER);
    tap("Button_goto");
    EXPECT_EQ(toasts.back(), Language->not_enough_ctlevel);
    growRestaurant();
    server.happen(playerId(), [](Visit& visit) { visit.player.mutable_restaurant()->set_chapter_id(3); });
    sell(5);
    openTab(ASSIGN_CHAPTER);
    tap("Button_goto");
    agree();
    EXPECT_EQ(RoleData->player_info.chapter_id, 13);
    sell(400);
    EXPECT_EQ(text("Text_eptnum"), "400pt");

    jumpTo({2024, 5, 19, 0, 0, 5});
    pass(2);
    EXPECT_TRUE(shows("Image_endtt"));
    EXPECT_EQ(text("Text_desc_M"), DyActivity->getJsonData(DyActivity->isActivityOpen(ASSIGN_CHAPTER))->closing)
        << "the host no longer invites";
    EXPECT_EQ(text("Text_rank"), "1");
    EXPECT_TRUE(hasMail("판매 대회에서 1위"));
    tap("Node_pages/Button_goto");
    EXPECT_TRUE(shows("Node_pages/TimeBar")) << "the missions wait for who has yet to claim";
    EXPECT_EQ(RoleData->player_info.chapter_id, 3) << "the chapter has closed: back to where he came from";
    EXPECT_TRUE(hasMail("막을 내렸어요"));
    EXPECT_EQ(toasts.back(), Language->chapter.feast_is_over(ConfigData->st_chapter.at(3).chapter_name));
    EXPECT_FALSE(DyActivity->offersChapter(13));
    server.happen(playerId(), [](Visit& visit) {
        ::give(visit, ASSIGN_CHAPTER_EPTID, 30);  // gives contest points, as a mission does
        const Standings board = standings(visit, ASSIGN_CHAPTER_RANKID);
        EXPECT_EQ(board.at(0).player_id, visit.player_id);
        EXPECT_EQ(board.at(0).score, 400) << "the ranks have been paid";
    });
    jumpTo({2024, 5, 20, 0, 0, 5});
    pass(2);
    openTab(ASSIGN_CHAPTER);
    EXPECT_EQ(text("Text_eptnum"), "0pt");
    EXPECT_FALSE(hasMail("경영 대회에서")) << "Korea has no business contest";
    closeHub();
    claimPrize("판매 대회");

    // The neighbours keep pace with the player's last result, in which points from missions count too. If he only
    // repeats it, one neighbour is ahead of him.
    server.happen(playerId(), [](Visit& visit) { visit.player.mutable_restaurant()->set_chapter_id(13); });
    sell(430);
    jumpTo({2024, 5, 26, 0, 0, 5});
    pass(2);
    EXPECT_TRUE(hasMail("판매 대회에서 2위")) << MailData->mail_list.back().context;
}

TEST_F(Activities, WhoSoldMoreOrHasLeftLiftsNoNeighbourAboveOthers) {
    Player& champion = join("챔피언");
    const auto score = [&](int id, int last, int now) {
        server.happen(id, [=](Visit& visit) {
            visit.saved<save::Activities>().set_last_points(last);
            ::give(visit, ASSIGN_CHAPTER_EPTID, now);
        });
    };
    score(champion.id, 100'000, 20'000);
    score(playerId(), 5000, 5000);
    server.happen(playerId(), [](Visit& visit) {
        Visit& gone = newPlayer(visit.transaction, "떠난이");
        gone.saved<save::Activities>().set_points_of(1);  // the points are from a contest long ago
        ::give(gone, ASSIGN_CHAPTER_EPTID, 1'000'000);
    });
    const auto place = [&](int id) {
        int found = 0;
        server.happen(id, [&](Visit& visit) { found = placeOf(standings(visit, ASSIGN_CHAPTER_RANKID), id); });
        return found;
    };
    jumpTo({2024, 5, 18, 23, 0, 0});
    EXPECT_EQ(place(champion.id), 1);
    EXPECT_EQ(place(playerId()), 3) << "one neighbour is a little better";

    // A player who overtakes the neighbour by one point in the last second is paid for that place, and keeps it.
    jumpTo({2024, 5, 18, 23, 59, 50});
    server.happen(playerId(), [&](Visit& visit) {
        const Standings board = standings(visit, ASSIGN_CHAPTER_RANKID);
        ::give(visit, ASSIGN_CHAPTER_EPTID, int(board.at(1).score - board.at(2).score) + 1);
    });
    EXPECT_EQ(place(playerId()), 2);
    pass(20);
    EXPECT_TRUE(hasMail("판매 대회에서 2위"));
    EXPECT_EQ(place(playerId()), 2);
}

TEST_F(Activities, AContestIsPaidThoughTheServerWasOffUntilTheNextHadBegun) {
    give(ASSIGN_CHAPTER_EPTID, 1000);
    endClient();
    server.stop();
    server.advance(5 * day);
    server.restart();
    server.happen(playerId(),
                  [](Visit& visit) { visit.tell(happened::LoggedIn{}); });  // a login within the server's first second
    startClient();
    enter();
    EXPECT_TRUE(hasMail("판매 대회에서 1위"));
}

TEST_F(Activities, AllPointsCountAndWhoHadThemFirstStandsAhead) {
    constexpr int many = 12'000;  // more than a player may own of an item
    Player& champion = join("챔피언");
    const auto score = [&](int id, int points) {
        server.happen(id, [=](Visit& visit) { grant(visit, RW_PROP, ASSIGN_CHAPTER_EPTID, points); });
    };
    score(playerId(), 1);
    score(champion.id, many);
    jump(minute);
    score(playerId(), many - 1);
    server.happen(playerId(), [&](Visit& visit) {
        const Standings board = standings(visit, ASSIGN_CHAPTER_RANKID);
        EXPECT_EQ(board.at(0).player_id, champion.id);
        EXPECT_EQ(board.at(1).player_id, visit.player_id);
        EXPECT_EQ(board.at(1).score, many);
    });
}

struct ActivitiesInChina : Activities {
    ActivitiesInChina() : Activities(Country::China) {}
};

TEST_F(ActivitiesInChina, DiscountsNameTheTenthsThatAreLeft) {
    openTab(SPECIAL_OFFER);
    EXPECT_THAT(texts("Text_discount2_M"), Contains("6.5折")) << "35% off";
    openTab(MARK_DISCOUNT);
    tap("Button_goto");
    EXPECT_THAT(texts("Text_sale"), Contains(AnyOf("9折", "8折")));
}

TEST_F(ActivitiesInChina, TheBusinessContestRanksTheWeeksProfitAndPaysOnce) {
    sell(2000);
    openTab(RANK_REWARD);
    EXPECT_EQ(text("Text_myrank_M"), "1");
    EXPECT_EQ(texts("Text_name1_M").at(0), RoleData->player_info.name);
    tap("CheckBox_reward");
    EXPECT_THAT(texts(row("Text_name_M")), Contains(Language->activityui.rank_str_str(2, 3)));
    closeHub();

    server.stop();
    jump(15 * day);
    server.restart();
    restartClient();
    const auto& band = *ConfigData->st_activity_manage_game.begin();
    ASSERT_EQ(std::ranges::count(MailData->mail_list, band.title, &MailDataModule::Mail::title), 1);
    openTab(RANK_REWARD);
    EXPECT_THAT(texts("Text_name1_M"), Not(Contains(RoleData->player_info.name))) << "a new week";
    closeHub();
    claimPrize(band.title);
}

TEST_F(Activities, OtherScreensKnowOfThemWithoutTheHub) {
    growRestaurant();
    Ways::chapters();
    EXPECT_NO_THROW(rowWith("ScrollView_chapter", ConfigData->st_chapter.at(12).chapter_name));
    tap("Button_guanbi");
    Ways::ranking(ASSIGN_CHAPTER_RANKID);
    settle();
    if (shows("Button_OK")) tap("Button_OK");
    tap("Node_ept/CheckBox_reward");
    EXPECT_THAT(texts("ScrollView_eptreward/Text_name_M"), ElementsAre("1~1위", "2~3위", "4~10위", "11~9999위"));
}

TEST_F(Activities, OneEndsAndOthersBeginWhileTheHubIsOpen) {
    jumpTo({2024, 5, 16, 23, 59, 50});
    settle();
    const int seasonings = idOf(MARK_DISCOUNT);
    EXPECT_DOUBLE_EQ(DyActivity->getDiscount(Relish_Type, 5003), 0.7);
    openTab(MARK_DISCOUNT);
    EXPECT_EQ(text("Text_discount"), "7");
    EXPECT_EQ(findAll("Tab_2").size(), 1u);

    network.holdsReplies = true;
    jump(11);
    EXPECT_EQ(DyActivity->getDiscount(Relish_Type, 5003), 1) << "even before the server has said so";
    network.holdsReplies = false;
    pass(4);
    EXPECT_NE(idOf(MARK_DISCOUNT), seasonings);
    EXPECT_EQ(text("Text_discount"), "5");
    EXPECT_EQ(text("Text_time"), "5월 17일-5월 19일");

    // Gold is now counted beside diamonds, each on its own page.
    ASSERT_EQ(findAll("Tab_2").size(), 2u);
    for (const std::size_t tab : {0, 1}) tapAndSettle(*findAll("Tab_2").at(tab));
    spend(PROP_GOLD_ID, 12000);
    spend(PROP_PINK_DIAMOND_ID, 70);
    std::vector<std::string> totals;
    for (const std::size_t tab : {0, 1}) {
        tap(*findAll("Tab_2").at(tab));
        totals.push_back(texts(row("Text_jindu1_M")).at(1));
    }
    EXPECT_THAT(totals, UnorderedElementsAre("70", "12000"));
}

TEST_F(Activities, TheMarketChargesWhatItShows) {
    const auto reducedCell = [] {
        const auto& offer = ShopData->offerOf(Relish_Type);
        const auto reduced = std::ranges::find_if(offer, [](const auto& slot) {
            return slot.second.goods_id == 5004 || slot.second.goods_id == 5005;  // 15 blue diamonds
        });
        return "FileNode_" + std::to_string(std::distance(offer.begin(), reduced) + 1);
    };
    std::string cell = reducedCell();
    openTab(MARK_DISCOUNT);
    EXPECT_TRUE(shows("Image_market_tip"));
    tap("Button_goto");
    EXPECT_FALSE(shows("Image_market_tip")) << "by whichever way the goods are seen";
    EXPECT_THAT(texts("Text_sale"), Each(AnyOf("-10%", "-20%"))) << "as advertised, though 12 become 9";
    tap("CheckBox_zuoliao");
    EXPECT_EQ(text(cell + "/Text_currentcost_M"), "12");
    const auto before = owned(PROP_BLUE_DIAMOND_ID);
    tap(cell + "/Image_icon");
    agree();
    EXPECT_EQ(owned(PROP_BLUE_DIAMOND_ID), before - 12);

    jumpTo({2024, 5, 16, 23, 59, 50});
    settle();
    cell = reducedCell();
    ASSERT_EQ(text(cell + "/Text_currentcost_M"), "12");
    tap(cell + "/Image_icon");
    network.holdsRequests = true;
    tap("Button_YES");
    pass(0.5);
    jump(15);
    network.holdsRequests = false;
    settle();
    EXPECT_EQ(owned(PROP_BLUE_DIAMOND_ID), before - 12) << "the discount has ended while the request was under way";
    EXPECT_TRUE(showsText(Language->marketui.goods_changed));
}

TEST_F(Activities, WhoeverGoesOnTappingYesInTheMarketBuysOnce) {
    give(PROP_BLUE_DIAMOND_ID, 1000);
    tap("Button_market");
    const auto bought = [] {
        int count = 0;
        for (const auto& [index, goods] : ShopData->offerOf(Material_Type)) count += goods.buy_num;
        return count;
    };
    tap("FileNode_1/Image_icon");
    waitFor("Button_YES");
    pass(0.5);
    const engine::Vec2 yes = middleOf("Button_YES");
    tapQuickly("Button_YES", 12);
    settle();
    EXPECT_EQ(bought(), 1);
    // After a pause, the player can buy a second item.
    pass(1);
    for (int taps = 0; taps < 2 && bought() == 1; ++taps) holdAt(yes, frame), settle(), pass(1);
    EXPECT_EQ(bought(), 2);
}

TEST_F(Activities, APriceThatHasChangedIsSeenBeforeItIsPaid) {
    const TemporaryFolder project;
    std::filesystem::create_directory(project.path + "server");
    std::filesystem::create_directory_symlink(PROJECT_ROOT "/res", project.path + "res");
    std::filesystem::copy(PROJECT_ROOT "/server/activity", project.path + "server/activity");
    const std::string file = project.path + "server/activity/special_offer.json", usual = "\"diamond\": 120,";
    std::string offers = files.read(file);
    files.write(file, offers.replace(offers.find(usual), usual.size(), "\"diamond\": 130,"));

    openTab(SPECIAL_OFFER);
    tap("Card_2/Button_buy1");
    EXPECT_EQ(text("SpecialspurchaseLayer/Button_buy/Text_num"), "120");
    // Makes the client's file look as if its prices had been set while the server's clock was ahead.
    const auto& active = DyActivity->actives.at(idOf(SPECIAL_OFFER));
    std::string ahead = files.read(DyActivity->getJsonFullName(active.active_id));
    const std::string changed = "\"lastChangeTime\":";
    ASSERT_TRUE(DyActivity->storeJson(active, ahead.insert(ahead.find(changed) + changed.size(), "1")));
    server.root = project.path;
    server.restart();
    const auto before = owned(PROP_PINK_DIAMOND_ID);
    tap("SpecialspurchaseLayer/Button_buy");
    tap("Button_OK");
    EXPECT_EQ(dialogs.back(), error_message_string(wire::GOODS_CHANGED));
    waitUntilGone("SpecialspurchaseLayer");
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), before);
    EXPECT_TRUE(playUntil([this] { return text("Card_2/Button_buy1/Text_num") == "130"; }));
    tap("Card_2/Button_buy1");
    tapAndSettle("SpecialspurchaseLayer/Button_buy");
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), before - 130);

    wire::CDealerItem exchange;
    exchange.set_id(DyActivity->getJsonData(idOf(PROP_EXCHANGE))->exchanges.front().Id);
    exchange.add_costs(1);
    exchange.add_costs(1);
    NetEngine->sendMessage(exchange);
    settle();
    EXPECT_EQ(dialogs.back(), error_message_string(wire::GOODS_CHANGED));
}

TEST_F(Activities, AYesToWhatHasEndedMeanwhileCostsNothing) {
    give(PROP_BLUE_DIAMOND_ID, 100);
    give(ITEM_SUMMON_TICKET, 10);
    const struct {
        Date eve;
        const char *entry, *button;
        int currency;
        wire::error_message refusal;
    } questions[] = {
        {{2024, 5, 16, 3, 59, 50}, "Button_market", "Button_refresh", PROP_BLUE_DIAMOND_ID, wire::GOODS_CHANGED},
        {{2024, 5, 19, 23, 59, 50}, "Button_call", "Button_recuit10", ITEM_SUMMON_TICKET, wire::CHANCES_CHANGED}};
    for (const auto& [eve, entry, button, currency, refusal] : questions) {
        jumpTo(eve);
        settle();
        tap(entry);
        tap(button);
        jump(15);
        settle();
        const auto before = owned(currency);
        tap("Button_YES");
        waitFor("Button_OK");
        EXPECT_EQ(owned(currency), before) << button;
        EXPECT_EQ(dialogs.back(), error_message_string(refusal));
        tap("Button_OK");
        waitUntilGone("Button_OK");
        tap("Button_guanbi");
    }
}

TEST_F(Activities, TheMarketAsksAgainForADiscountThatCouldNotBeFetched) {
    bool reachable = false;
    tamper([&](const std::string&, HttpReply& reply) {
        if (!reachable) reply = {};
    });
    files.removeFolder(QvFileUtilsModule::getActivityPath());
    restartClient();
    EXPECT_EQ(DyActivity->getDiscount(Relish_Type, 5003), 1);
    reachable = true;
    tap("Button_market");
    settle();
    EXPECT_DOUBLE_EQ(DyActivity->getDiscount(Relish_Type, 5003), 0.7);
    EXPECT_EQ(ShopData->getShopDataForItemId(850032)->goods_id, 5003);
}

TEST_F(Activities, WhatIsAdvertisedLiesOnTheShelf) {
    const auto missing = [] {
        std::vector<int> goods;
        for (const auto& discount : DyActivity->getJsonData(idOf(MARK_DISCOUNT))->discounts) {
            const auto& shelf = ShopData->offerOf(discount.shop_id);
            const auto isIt = [&](const auto& slot) { return slot.second.goods_id == discount.ItemID; };
            if (std::ranges::none_of(shelf, isIt)) goods.push_back(discount.ItemID);
        }
        return goods;
    };
    EXPECT_THAT(missing(), IsEmpty());
    jumpTo({2024, 5, 17, 0, 0, 5});  // the next discounts begin, hours before the morning's goods come
    pass(2);
    EXPECT_THAT(missing(), IsEmpty());
    jumpTo({2024, 5, 17, 4, 0, 5});
    pass(2);
    EXPECT_THAT(missing(), IsEmpty());
}

TEST_F(Activities, TheServerGrantsNothingTwiceOrUnearned) {
    Player& other = join("옆집");
    const auto claim = [&](int active_id, int tier) {
        wire::CGiveAddPayReward request;
        request.set_active_id(active_id);
        request.set_num(tier);
        return other.ask<wire::SGiveAddPayReward>(request).ret();
    };
    server.happen(other.id, [](Visit& visit) { visit.tell(happened::Paid{smallProduct, 3300, 150}); });
    const int id = idOf(TOTAL_PAY);
    EXPECT_EQ(claim(id, 500), wire::NOT_FINISHED);
    EXPECT_EQ(claim(id, 149), wire::NOT_FOUND);
    EXPECT_EQ(claim(id - 100, 150), wire::PRIZE_MAILED);
    EXPECT_EQ(claim(SINGLE_PAY, 150), wire::NOT_OPEN) << "nothing ran in a round 0";
    EXPECT_EQ(claim(idOf(SINGLE_PAY), 150), wire::NOT_OPEN);
    EXPECT_EQ(claim(id, 150), wire::SUCCESS);
    EXPECT_EQ(claim(id, 150), wire::ALREADY_DONE);

    server.give(other.id, PROP_PINK_DIAMOND_ID, 1000);
    wire::CBuyShopOddsItem once;
    once.set_id(idOf(SPECIAL_OFFER) * 100 + 4);
    EXPECT_EQ(other.ask<wire::SBuyShopOddsItem>(once).ret(), wire::SUCCESS);
    EXPECT_EQ(other.ask<wire::SBuyShopOddsItem>(once).ret(), wire::SOLD_OUT);
    EXPECT_EQ(other.ask<wire::SGiveUUIDPay>(wire::CGiveUUIDPay()).ret(), wire::NOT_FINISHED);
}

TEST_F(Activities, ABadFileCostsItsOwnTabAndReplacesNothing) {
    const auto nameOf = [](int type) { return "ClientActivity" + std::to_string(idOf(type)) + ".json"; };
    const std::string stored = DyActivity->getJsonFullName(idOf(MARK_DISCOUNT)), good = files.read(stored);
    files.write(DyActivity->getJsonFullName(idOf(TIME_RECRUIT)), R"({"header": {"lastChan)");
    tamper([&](const std::string& url, HttpReply& reply) {
        if (url.ends_with(nameOf(TOTAL_PAY))) reply = {.status = 404};
        if (url.ends_with(nameOf(SINGLE_PAY))) reply.body.resize(reply.body.size() / 2);
        if (url.ends_with(nameOf(MARK_DISCOUNT))) reply.body = "<html>Please log in to this network</html>";
    });
    openHub();
    ++DyActivity->actives.at(idOf(MARK_DISCOUNT)).last_change_time;
    QvEventCenter->DispichEvent(QvEvent::ActivityListChange);
    pass(1);

    for (const int type : {TOTAL_PAY, SINGLE_PAY, MARK_DISCOUNT}) {
        EXPECT_FALSE(shows("Tab_" + std::to_string(type))) << type;
        EXPECT_THAT(log.lines, Contains(HasSubstr(nameOf(type))));
    }
    EXPECT_EQ(files.read(stored), good);
    EXPECT_THAT(dialogs, IsEmpty());
    openTab(TIME_RECRUIT);
    EXPECT_EQ(text("Text_time"), "5월 15일-5월 19일");
}

TEST_F(Activities, WithoutAnyFileThePlayerIsToldAndTheResidentsRemain) {
    tamper([](const std::string&, HttpReply& reply) { reply = {.status = 503}; });
    for (auto& [id, active] : DyActivity->actives) ++active.last_change_time;
    network.holdsReplies = true;
    tap("Button_activity");
    QvEventCenter->DispichEvent(QvEvent::ActivityListChange);
    pass(2);
    EXPECT_THAT(dialogs, ElementsAre(Language->activityui.file_download_fail));
    EXPECT_FALSE(shows("Tab_13"));
    EXPECT_TRUE(shows("Tab_1000"));
}

TEST_F(Activities, OneThatIsListedEarlyGetsItsTabAtItsStart) {
    openHub();
    DyActivity->actives.at(idOf(TIME_RECRUIT)).start_time = ServerTime->getTime() + 10;
    QvEventCenter->DispichEvent(QvEvent::ActivityListChange);
    pass(9);
    EXPECT_FALSE(shows("Tab_14"));
    pass(3);
    openTab(TIME_RECRUIT);
    EXPECT_TRUE(shows("Node_pages/Image_desc1"));
}

// Replaces a random value of the file, or removes it.
void mutate(json& file, std::mt19937& dice) {
    const json values[] = {
        0,     -1,     1,    6,   7,  999'999'999,           1e300,          0.5,
        "abc", "12",   true, {},  "", json::array(),         json::object(), json::array({{1, 2}, 3}),
        9,     20'001, 1e12, 101, 4,  std::string(3000, 'W')};
    json* place = &file;
    do {
        const auto member = std::next(place->begin(), static_cast<int>(dice() % place->size()));
        if (dice() % 16 == 0) return void(place->erase(member));
        place = &*member;
    } while (place->is_structured() && !place->empty() && dice() % 8);
    *place = values[dice() % std::size(values)];
}

TEST_F(Activities, MutatedFilesNeverCrashTheClient) {
    std::mt19937 dice(22);
    tamper([&](const std::string&, HttpReply& reply) {
        json file = json::parse(reply.body);
        for (auto count = 1 + dice() % 3; count > 0 && !file.empty(); --count) mutate(file, dice);
        reply.body = file.dump();
    });
    openHub();
    int shown = 0;
    for (int round = 0; round < 30; ++round) {
        for (auto& [id, active] : DyActivity->actives) active.last_change_time = INT64_MAX - round;
        QvEventCenter->DispichEvent(QvEvent::ActivityListChange);
        for (std::size_t file = 0; file <= DyActivity->actives.size(); ++file) step();
        for (const auto& [id, active] : DyActivity->actives) {
            shown += shows("Tab_" + std::to_string(active.active_type));
            QvEventCenter->DispichEvent(QvEvent::checkOtherActivity, active.active_type);
            step();
        }
    }
    EXPECT_THAT(shown, AllOf(Gt(60), Lt(280))) << "some were understood, and some refused";
}

}  // namespace
