// Who opens a restaurant when many want one, and which of them stay.
#include "server/newcomers.h"

#include <gtest/gtest.h>

#include "Player.h"
#include "SteppedServer.h"
#include "error_message.pb.h"
#include "rules/Days.h"
#include "rules/formulas/Tutorial.h"
#include "server/friends_save.pb.h"
#include "server/world.h"

namespace {

int join(SteppedServer& server, const std::string& name) { return Player(server).login(name, name).ret(); }

// It comes under a new name each time, while somebody who wants to play taps the button once a minute.
TEST(Newcomers, AScriptNeitherFillsTheServerNorKeepsAnybodyOut) {
    SteppedServer server;
    for (int friends = 0; friends < 50; ++friends) ASSERT_EQ(join(server, std::to_string(friends)), wire::SUCCESS);

    int made = 0, second = 0, waited = -1;
    for (; second < 600; ++second, server.advance(1)) {
        for (int again = 0; again < 3; ++again)
            made += join(server, std::to_string(1000 + second * 3 + again)) == wire::SUCCESS;
        if (second < 90 || second % 60 != 30 || waited >= 0) continue;
        const int answer = join(server, "보리");
        EXPECT_TRUE(answer == wire::SUCCESS || answer == wire::TOO_MANY_NEW);
        if (answer == wire::SUCCESS) waited = second - 90;
    }
    EXPECT_GE(waited, 0);
    EXPECT_LE(waited, 180);
    EXPECT_LE(made, NewcomersLine::atOnce - 50 + second / NewcomersLine::pace);
}

TEST(Newcomers, WhoHardlyBeganAndStaysAwayIsForgottenUnlessSomebodyKnowsHim) {
    SteppedServer server;
    const auto enter = [&](const std::string& name) {
        Player player(server);
        player.login(name, name);
        return player.id;
    };
    const int hardly = enter("하나"), known = enter("둘"), payer = enter("셋"), played = enter("넷"),
              back = enter("다섯");
    server.edit(played, [](save::Player& player) { player.mutable_info()->set_guide(tutorial::firstStepsDone); });
    server.answer("http://local/pay?server_id=1&money=1&user_id=셋&product_id=1&order_id=1", {});
    server.happen(played, [=](Visit& visit) { visit.saved<save::Friends>().add_friends(known); });
    const auto pass = [&](int days) {
        for (int hour = 0; hour < days * 24; ++hour) server.advance(secondsAnHour);
    };
    pass(10);
    enter("다섯");
    pass(10);
    EXPECT_FALSE(server.world().players.exists(hardly));
    for (const int stays : {known, payer, played, back}) EXPECT_TRUE(server.world().players.exists(stays)) << stays;
    EXPECT_EQ(join(server, "하나"), wire::SUCCESS) << "anew, under the same name";
}

}  // namespace
