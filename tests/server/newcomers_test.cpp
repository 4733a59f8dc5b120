// Who opens a restaurant when many want one.
#include "server/newcomers.h"

#include <gtest/gtest.h>

#include "Player.h"
#include "SteppedServer.h"
#include "error_message.pb.h"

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

}  // namespace
