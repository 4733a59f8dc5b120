#include <gmock/gmock.h>
#include <httplib.h>

#include <nlohmann/json.hpp>
#include <thread>

#include "Player.h"
#include "SteppedServer.h"
#include "advert.pb.h"
#include "engine/Patience.h"
#include "error_message.pb.h"
#include "rules/Days.h"
#include "rules/Ids.h"
#include "server/LocalServer.h"
#include "server/mails.h"
#include "server/mails_save.pb.h"
#include "server/rewards.h"
#include "server/save.pb.h"
#include "server/transfer.h"
#include "server/world.h"
#include "shop.pb.h"
#include "sign.pb.h"

namespace {

// Reports an order to the server. Returns `ret` of the answer, or -1 without one.
int pay(int port, const std::string& query) {
    httplib::Client client("127.0.0.1", port);
    client.set_read_timeout(patience);  // the order is on the disk before the answer comes
    const auto reply = client.Get(("/pay?server_id=1&money=1&" + query).c_str());
    return reply && reply->status == 200 ? nlohmann::json::parse(reply->body)["ret"].get<int>() : -1;
}

TEST(Payments, EveryOrderIsBookedOnceThoughTheServerIsKilledAmongThem) {
    constexpr int orders = 40;
    const auto order = [](int number) { return "user_id=mong&product_id=1&order_id=" + std::to_string(number); };
    LocalServer server;
    Player(server.port).login("mong", "몽이네");

    std::atomic<int> sent = 0;
    std::thread buyer([&, port = server.http_port] {
        for (; sent < orders; ++sent) pay(port, order(sent));
    });
    while (sent < 5) std::this_thread::yield();
    server.kill();
    buyer.join();

    server.start();
    for (int number = 0; number < orders; ++number) EXPECT_EQ(pay(server.http_port, order(number)), 0);
    for (const char* query :
         {"user_id=nobody&product_id=1&order_id=x", "user_id=mong&product_id=7&order_id=x",
          "user_id=mong&product_id=1x&order_id=x", "user_id=mong&product_id=1", "user_id=mong&product_id=6&order_id=0"})
        EXPECT_EQ(pay(server.http_port, query), 1) << query;
    EXPECT_EQ(Player(server.port).login("mong").player_info().pink_diamond(), 150 + orders * 150);
    EXPECT_EQ(server.stop(), 0);
}

TEST(Payments, WhatIsNotEarnedOrTakenAlreadyIsRefused) {
    SteppedServer server;
    Player player(server);
    player.login("mong", "몽이네");
    server.give(player.id, PROP_PINK_DIAMOND_ID, 700);
    const struct {
        int shop_id, gift_id, ret;
    } packs[] = {{2, 2006, wire::SUCCESS},        {2, 2006, wire::SOLD_OUT},      {2, 3001, wire::SUCCESS},
                 {2, 3001, wire::ALREADY_OWNED},  {3, 3105, wire::LEVEL_TOO_LOW}, {1, 2001, wire::NOT_FOUND},
                 {1, 1004, wire::GOLD_NOT_ENOUGH}};
    for (const auto& [shop_id, gift_id, ret] : packs) {
        wire::CBuyMall request;
        request.set_shop_id(shop_id);
        request.set_gift_id(gift_id);
        EXPECT_EQ(player.ask<wire::SBuyMall>(request).ret(), ret) << gift_id;
    }
    EXPECT_EQ(server.record(player.id).info().pink_diamond(), 370);
    EXPECT_EQ(player.ask<wire::SGetMallInfo>(wire::CGetMallInfo()).mall_infos_size(), 2);

    for (const int ret : {wire::SUCCESS, wire::ALREADY_DONE}) {
        EXPECT_EQ(player.ask<wire::SGetSiginReward>(wire::CGetSiginReward()).ret(), ret);
        EXPECT_EQ(player.ask<wire::SGetSignReward2>(wire::CGetSignReward2()).ret(), ret);
    }
    EXPECT_EQ(player.ask<wire::SGetFullSign2>(wire::CGetFullSign2()).ret(), wire::NOT_FINISHED);
    const auto claim = [&] { return player.ask<wire::SFetchFirstPayReward>(wire::CFetchFirstPayReward()).ret(); };
    EXPECT_EQ(claim(), wire::NOT_FINISHED);
    server.answer("http://local/pay?server_id=1&user_id=mong&product_id=204&order_id=1", {});
    EXPECT_EQ(claim(), wire::SUCCESS);
    EXPECT_EQ(claim(), wire::ALREADY_DONE);
}

TEST(Payments, AClockThatStandsAYearAheadTakesNoGiftAndPaysACardOneDayAtATime) {
    SteppedServer server;
    const int id = Player(server).login("mong", "몽이네").player_info().player_id();
    server.answer(
        "http://local/"
        "pay?server_id=1&money=1&product_id=200&order_id=1&user_id=mong",
        {});
    const auto giftsOn = [&](int ahead) {
        server.ahead = ahead * secondsADay;
        server.advance(1);
        Player player(server);
        player.login("mong");
        const auto mails = player.ask<wire::SMailList>(wire::CMailList());
        std::map<std::string, int> gifts;
        for (const auto& mail : mails.mail_list()) gifts[mail.title()] += mail.rewards_size();
        return gifts;
    };
    int paid = 1;
    for (const int ahead : {0, 365, 366, 0, 1}) {
        auto gifts = giftsOn(ahead);
        paid += ahead > 0;
        EXPECT_EQ(gifts[server.world().tables.text("month_card_title")], paid) << ahead;
        EXPECT_GT(gifts["꼬리마을에 온 걸 환영해요!"], 0) << ahead;
    }

    server.happen(id, [](Visit& visit) {
        for (int count = 0; count < 150; ++count) sendMail(visit, {"선물", "", {reward(RW_PROP, PROP_GOLD_ID, 1)}});
    });
    EXPECT_EQ(giftsOn(1)["선물"], 150);
    EXPECT_LE(giftsOn(365)["선물"], 100) << "who never claims anything keeps the newest";
}

TEST(Payments, WhatBeganWhileTheClockStoodAheadRunsFromNowOrIsOver) {
    constexpr int monthCard = 3001, leaflets = 2;
    SteppedServer server;
    Player player(server);
    player.login("mong", "몽이네");
    server.give(player.id, PROP_PINK_DIAMOND_ID, 300);
    server.give(player.id, PROP_AD_COIN, 200);
    server.ahead = 100 * secondsADay;
    wire::CBuyMall card;
    card.set_shop_id(2);
    card.set_gift_id(monthCard);
    EXPECT_EQ(player.ask<wire::SBuyMall>(card).ret(), wire::SUCCESS);
    wire::CBuyAD advert;
    advert.set_id(leaflets);
    advert.set_num(1);
    EXPECT_EQ(player.ask<wire::SBuyAD>(advert).ret(), wire::SUCCESS);
    const std::string code = player.ask<wire::SGetInheritCode>(wire::CGetInheritCode()).inherit_code();

    server.ahead = 0;
    EXPECT_TRUE(moveRestaurant(server.world(), code, "another device")->user_id.empty());
    const auto cardLetters = [&] {
        const auto mails = server.world().players.saved<save::Mailbox>(player.id).mails();
        return std::ranges::count(mails, server.world().tables.text("month_card_title"), &wire::MailInfo::title);
    };
    for (const int passed : {0, 1, 2}) {
        EXPECT_EQ(Player(server).login("mong").player_info().month_card(), 29 - passed);
        EXPECT_EQ(cardLetters(), 1 + passed);
        server.advance(secondsADay);
    }
    Player back(server);
    back.login("mong");
    EXPECT_TRUE(back.ask<wire::SGetADInfo>(wire::CGetADInfo()).ad_datas().empty());
}

}  // namespace
