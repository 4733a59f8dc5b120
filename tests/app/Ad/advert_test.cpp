#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/PropData.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "app/texts/ActivityTexts.h"
#include "app/texts/AdvertTexts.h"
#include "chat.pb.h"
#include "friend.pb.h"
#include "rules/formulas/Adverts.h"
#include "server/adverts.h"
#include "server/adverts_save.pb.h"
#include "server/friends_save.pb.h"
#include "server/guests.h"
#include "server/levels.h"
#include "server/world.h"

using testing::ElementsAre;
using testing::StartsWith;

namespace {

constexpr int praise = 1, flyers = 2, contest = 4;

wire::CBuyAD purchaseOf(int ad_id, int copies = 1) {
    wire::CBuyAD purchase;
    purchase.set_id(ad_id);
    purchase.set_num(copies);
    return purchase;
}

struct Advertiser : Played {
    explicit Advertiser(Beginning beginning = {}) : Played(std::move(beginning)) {}

    void own(int coins, int diamonds) {
        editRecord([=](save::Player& player) {
            player.mutable_info()->set_ad_coin(coins);
            player.mutable_info()->set_pink_diamond(diamonds);
        });
    }
    void openBoard() {
        tap("Button_more");
        tap("Button_guanggao");
        settle();
    }
    Target onCard(int ad_id, const char* name) {
        return within(rowWith("ScrollView_5", ConfigData->st_ad.at(ad_id).ad_name), name);
    }
    void buyPraise() {
        tap(onCard(praise, "Button_buy"));
        tap("Button_YES");
        pass(1);
        settle();
    }
    int effect(effects::Effect_Type type) {
        int percent = 0;
        server.happen(playerId(), [&](Visit& visit) { percent = advertised(visit, type); });
        return percent;
    }
    auto resultsOfContest() const {
        auto found = MailData->mail_list;
        std::erase_if(found, [](const auto& mail) { return mail.title != ConfigData->st_ad.at(contest).ad_name; });
        return found;
    }
    void waitOut(double seconds) {
        jump(seconds);
        pass(2);
        settle();
    }
};

struct AdvertiserAnywhere : Advertiser, testing::WithParamInterface<const char*> {
    AdvertiserAnywhere() : Advertiser({.timeZone = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(Adverts, AdvertiserAnywhere, testing::Values("KST-9", "NST3:30"));

TEST_P(AdvertiserAnywhere, AnAdvertIsBoughtSharedLengthenedAndBoughtAgainOnceItEnds) {
    own(120, 0);
    openBoard();
    buyPraise();
    const std::string rest = text(onCard(praise, "Text_rest"));  // the clocks may be a second apart
    EXPECT_THAT(rest, testing::AnyOf("02:00:01", "02:00:00", StartsWith("01:59:5")));
    EXPECT_EQ(effect(effects::GOOD_REVIEW_PERCENT), 100);

    tap(onCard(praise, "Button_share"));
    tap("Image_di1");
    tap("Button_out");
    waitUntilGone("Button_out");
    tap(onCard(praise, "Button_share"));
    tap("Image_di1");
    EXPECT_EQ(toasts.back(), Language->activityui.activity_Share.share_max_num);
    tap("Button_guanbi");

    pass(65);
    EXPECT_EQ(text(onCard(praise, "Text_whatzanadd_M")), "6%");
    waitOut(2 * hour);
    EXPECT_THAT(text(onCard(praise, "Text_rest")), StartsWith("00:0"));
    waitOut(7 * minute);
    EXPECT_FALSE(shows("Text_rest"));
    EXPECT_EQ(effect(effects::GOOD_REVIEW_PERCENT), 0);
    buyPraise();
    EXPECT_EQ(RoleData->player_info.ad_coin, 0);
    EXPECT_TRUE(DyAd->runsUntil(praise));
}

TEST_P(AdvertiserAnywhere, ABidBeforeMidnightRunsInTheNextHourOnly) {
    jumpTo({2024, 5, 15, 23, 50, 0});
    own(850, 0);
    openBoard();
    tap(onCard(contest, "Button_buy"));
    for (int i = 0; i < 5; ++i) tap("Button_plus");
    EXPECT_EQ(text("Text_price"), "4");
    EXPECT_EQ(text("Text_timetip"), Language->adui.buy_time_ad("00", "01"));
    type("TextField_1", std::string(150, 'a'));
    EXPECT_EQ(text("Text_adwordmax"), "140/140");
    tap("Button_sure");
    settle();
    EXPECT_THAT(text("Text_timetip"), testing::EndsWith(Language->adui.ad_bid_stands(4)));
    tap("Button_cancel");
    EXPECT_EQ(text(onCard(contest, "Text_idle")), Language->adui.ad_bid_stands(4));
    tap(onCard(contest, "Button_help"));
    settle();
    EXPECT_EQ(text("Text_myrank_M"), "1");
    EXPECT_EQ(text("Text_buynum_M"), Language->adui.ad_sub_rank_title_time("23:00", "0:00", "0:00", "1:00"));
    tap("Button_guanbi");
    tap("Button_guanbi");
    EXPECT_FALSE(shows("Text_time1"));
    EXPECT_EQ(effect(effects::SALES_PERCENT), 0);

    waitOut(10 * minute);
    EXPECT_THAT(text("Text_time1"), StartsWith("00:59"));
    EXPECT_EQ(effect(effects::SALES_PERCENT), 20);

    // A running advert earns by its own rank, whatever the bids for the next hour.
    Player& rival = join("경쟁자");
    server.give(rival.id, PROP_AD_COIN, 100'000);
    rival.ask<wire::SBuyAD>(purchaseOf(contest, 99));
    Ways::adverts();
    settle();
    EXPECT_EQ(text(onCard(contest, "Text_whatzanadd_M")), "100%");
    waitOut(day);
    EXPECT_FALSE(shows("Text_time1"));
    EXPECT_EQ(effect(effects::SALES_PERCENT), 0);
    restartClient();
    ASSERT_EQ(resultsOfContest().size(), 1u);
    EXPECT_THAT(resultsOfContest()[0].rewards, ElementsAre(Reward{RW_PROP, PROP_GOLD_ID, 500000}));
}

TEST_F(Advertiser, ABidIsForTheHourThatThePlayerHasRead) {
    own(800, 0);
    jumpTo({2024, 5, 15, 14, 50});
    waitFor("Button_YES");
    tap("Button_YES");  // closes the offline earnings
    jumpTo({2024, 5, 15, 14, 59, 50});
    openBoard();
    tap(onCard(contest, "Button_buy"));
    EXPECT_EQ(text("Text_timetip"), Language->adui.buy_time_ad("15", "16"));

    // On a slow connection, a bid in the last second comes too late.
    network.holdsRequests = true;
    tap("Button_sure");
    pass(12);
    network.holdsRequests = false;
    waitFor("Button_OK");
    tap("Button_OK");
    EXPECT_EQ(RoleData->player_info.ad_coin, 800);
    EXPECT_EQ(text("Text_timetip"), Language->adui.buy_time_ad("16", "17")) << "he sees that the hour has changed";
    tap("Button_sure");
    settle();
    EXPECT_EQ(RoleData->player_info.ad_coin, 600);
}

TEST_F(Advertiser, OfEqualBidsTheOneThatWasThereFirstWins) {
    Player &early = join("먼저"), &late = join("나중"), &raised = join("더하기");
    const auto bid = [&](Player& player, int copies) {
        server.give(player.id, PROP_AD_COIN, 200 * copies);
        ASSERT_EQ(player.ask<wire::SBuyAD>(purchaseOf(contest, copies)).ret(), wire::SUCCESS);
    };
    bid(raised, 8);
    bid(late, 5);  // the account of `late` is older than the bid
    bid(early, 9);
    bid(late, 4);
    bid(raised, 1);
    jump(hour);
    const auto place = [&](const Player& player) {
        return server.world().players.saved<save::Adverts>(player.id).adverts().rbegin()->place();
    };
    EXPECT_EQ(place(early), 1);
    EXPECT_EQ(place(late), 2);
    EXPECT_EQ(place(raised), 3);
    bid(late, 9);
    jump(hour);
    EXPECT_EQ(place(late), 1) << "each hour has its own bids";
}

struct AdvertiserInJapan : Advertiser {
    AdvertiserInJapan() : Advertiser({.edition = Country::Japan}) {}
};

TEST_F(AdvertiserInJapan, TheResultOfAContestThatPassedUnseenComesInJapanese) {
    own(200, 0);
    NetEngine->sendMessage(purchaseOf(contest));
    settle();
    endClient();
    server.stop();
    server.advance(5 * hour);
    server.restart();
    server.advance(1);
    restartClient();
    ASSERT_EQ(resultsOfContest().size(), 1u);
    EXPECT_THAT(resultsOfContest()[0].context, testing::Not(testing::HasSubstr("광고")));
}

TEST_F(Advertiser, OnlyTheTickedFriendsHearOfAnAdvert) {
    Player &chosen = join("단골"), &passedOver = join("뜨내기");
    server.happen(playerId(), [&](Visit& visit) {
        for (const int id : {chosen.id, passedOver.id}) {
            visit.saved<save::Friends>().add_friends(id);
            visit.other(id).saved<save::Friends>().add_friends(playerId());
        }
    });
    own(60, 0);
    openBoard();
    buyPraise();
    tap(onCard(praise, "Button_share"));
    for (const char* name : {"뜨내기", "단골", "뜨내기"}) tap(within(rowWith("ScrollView_1", name), "Image_di3"));
    tap("Button_out");
    waitUntilGone("Button_out");
    EXPECT_EQ(chosen.received<wire::SSendToPlayer>().size(), 1u);
    EXPECT_TRUE(passedOver.received<wire::SSendToPlayer>().empty());

    tap(onCard(praise, "Button_share"));
    tap(within(rowWith("ScrollView_1", "단골"), "Image_di3"));
    tap("Button_out");
    settle();
    EXPECT_TRUE(showsText("고른 친구들은 이 광고를 이미 봤어요")) << "he has heard of it already";
    EXPECT_TRUE(chosen.received<wire::SSendToPlayer>().empty());
    tap("Button_OK");

    // A friend who ends the friendship at this moment doesn't keep the advert from the others.
    wire::CDelFriends parting;
    parting.add_player_ids(playerId());
    for (const char* name : {"단골", "뜨내기"}) tap(within(rowWith("ScrollView_1", name), "Image_di3"));
    chosen.ask<wire::SDelFriends>(parting);
    tap("Button_out");
    waitUntilGone("Button_out");
    EXPECT_EQ(passedOver.received<wire::SSendToPlayer>().size(), 1u);
}

TEST_F(Advertiser, WhoSharesAnAdvertHasNotReadWhatAFriendWrote) {
    Player& mia = join("미아네");
    server.happen(playerId(), [&](Visit& visit) {
        visit.saved<save::Friends>().add_friends(mia.id);
        visit.other(mia.id).saved<save::Friends>().add_friends(playerId());
    });
    own(60, 0);
    wire::CSendToPlayer hello;
    hello.set_chat_player_id(playerId());
    hello.mutable_chat_message()->set_talk("안녕!");
    mia.ask<wire::SSendToPlayer>(hello);
    waitFor("Image_friend_tip");
    openBoard();
    buyPraise();
    tap(onCard(praise, "Button_share"));
    tap(within(rowWith("ScrollView_1", "미아네"), "Image_di3"));
    tap("Button_out");
    waitUntilGone("Button_out");
    EXPECT_TRUE(FriendData->hasUnreadChat(mia.id));
    restartClient();
    EXPECT_TRUE(FriendData->hasUnreadChat(mia.id));
}

// A guest who has come for the player's first dish, at a price of 50 gold.
save::Guest guestFor(const Visit& visit) {
    save::Guest guest;
    guest.set_arrived(visit.game.now());
    guest.set_menu_id(visit.player.recipes(0).food_datas(0).menu_id());
    guest.set_gird_id(1);
    guest.set_price(50);
    return guest;
}

TEST_F(Advertiser, FlyersShortenTheWaitForGuestsAndTheFirstPlaceRaisesTheBill) {
    Player& owner = join("부지런");
    server.give(owner.id, PROP_AD_COIN, 5000);
    int guest_id = 1000;
    const auto waitAndBill = [&] {
        std::pair<std::int64_t, std::int64_t> figures;
        server.happen(owner.id, [&](Visit& visit) {
            auto& guests = visit.passing<save::Guests>();
            guests.set_open(true);
            (*guests.mutable_known())[++guest_id] = guestFor(visit);
        });
        server.advance(minute);
        wire::CUpdateCustomer bills;
        bills.add_customer_datas()->set_id(guest_id);
        bills.mutable_customer_datas(0)->set_state(1);
        owner.ask<wire::SUpdateCustomer>(bills);
        server.happen(owner.id, [&](Visit& visit) {
            const auto& guests = visit.passing<save::Guests>();
            figures = {guests.next_team() - server.now(), guests.known().at(guest_id).price()};
        });
        return figures;
    };
    EXPECT_THAT(waitAndBill(), testing::Pair(15, 50));
    owner.ask<wire::SBuyAD>(purchaseOf(flyers));
    owner.ask<wire::SBuyAD>(purchaseOf(contest, 9));
    EXPECT_THAT(waitAndBill(), testing::Pair(12, 50));
    server.advance(hour);
    EXPECT_THAT(waitAndBill(), testing::Pair(12, 60));
    server.advance(hour);
    EXPECT_THAT(waitAndBill(), testing::Pair(15, 50));
}

TEST_F(Advertiser, DiamondsStandInForMissingCoins) {
    own(59, 1);
    openBoard();
    buyPraise();
    EXPECT_EQ(RoleData->player_info.pink_diamond, 0);
    tap(onCard(flyers, "Button_buy"));
    EXPECT_THAT(dialogs, ElementsAre(Language->adui.ad_coin_pink_diamond, Language->adui.not_ad_coin_pay));
    EXPECT_EQ(sent<wire::CBuyAD>().size(), 1u);
}

TEST_F(Advertiser, OthersLikeARunningAdvertOnce) {
    own(60, 0);
    Player& fan = join("단골");
    wire::CAssistAD like;
    like.set_player_id(playerId());
    like.set_ad_id(praise);
    EXPECT_EQ(fan.ask<wire::SAssistAD>(like).ret(), wire::ADVERT_OVER);
    openBoard();
    buyPraise();
    const auto gold = server.record(fan.id).info().gold();
    EXPECT_TRUE(fan.ask<wire::SAssistAD>(like).has_get_reward());
    EXPECT_EQ(fan.ask<wire::SAssistAD>(like).ret(), wire::ADVERT_LIKED);
    EXPECT_EQ(server.record(fan.id).info().gold(), gold + 1000);
    pass(1);
    EXPECT_EQ(text(onCard(praise, "Text_whatzanadd_M")), "2%");

    EXPECT_EQ(fan.ask<wire::SBuyAD>(purchaseOf(contest, -5)).ret(), wire::BAD_REQUEST);
}

TEST_F(Advertiser, ReviewsRaiseThePopularityAndAnAdvertAddsOneForEachGuest) {
    Player& owner = join("부지런");
    server.give(owner.id, PROP_AD_COIN, 60);
    const auto popularityAfterEightGuests = [&] {
        wire::CUpdateCustomer bills;
        server.happen(owner.id, [&](Visit& visit) {
            visit.player.mutable_restaurant()->set_level(1);
            for (int id = 1; id <= 8; ++id) {
                (*visit.passing<save::Guests>().mutable_known())[id] = guestFor(visit);
                auto& bill = *bills.add_customer_datas();
                bill.set_id(id);
                bill.set_state(1);
                bill.set_gjs(3);
            }
        });
        owner.ask<wire::SUpdateCustomer>(bills);
        return server.record(owner.id).popularity();
    };
    EXPECT_EQ(popularityAfterEightGuests(), 3);
    owner.ask<wire::SBuyAD>(purchaseOf(praise));
    EXPECT_EQ(popularityAfterEightGuests(), 3 + 4);
}

TEST_F(Advertiser, WhoPlaysAloneFindsTheNeighboursAdvertsInTheChatFromTheThirdLevelOn) {
    server.happen(playerId(), [](Visit& visit) { gainSceneExp(visit, 40); });
    waitFor("Button_OK");
    tap("Button_OK");
    ASSERT_EQ(RoleData->player_info.ct_level, 3);
    const auto points = PropData->getPropNums(PROP_FRIEND_POINT);
    Ways::chat();
    pass(1);
    tapQuickly("Button_1", 2);
    settle();
    EXPECT_EQ(PropData->getPropNums(PROP_FRIEND_POINT), points + 2);
    EXPECT_THAT(dialogs, testing::IsEmpty()) << "a double click asks no second time";
    tap("Button_guanbi");

    jump(4 * hour);
    waitFor("AtlasLabel_gold");  // the offline earnings
    tap("Button_YES");
    Ways::chat();
    pass(1);
    const auto fresh = findAll("Button_1").size();
    EXPECT_GE(fresh, 1u) << "others advertise later";
    tap(*findAll("Button_1").back());
    settle();
    EXPECT_EQ(PropData->getPropNums(PROP_FRIEND_POINT), points + 4);
}

TEST_F(Advertiser, EachBandOfPlacesHasItsBonus) {
    const std::pair<int, int> cases[] = {{0, 0},   {1, 100}, {3, 80},   {4, 60},    {10, 60},  {11, 40},
                                         {50, 40}, {51, 20}, {201, 10}, {1000, 10}, {1001, 0}, {1000000, 0}};
    for (const auto& [place, bonus] : cases)
        EXPECT_EQ(adverts::placeBonus(ConfigData->st_ad.at(contest), place), bonus) << place;
}

}  // namespace
