// A device that sleeps while the game is open: waking up is like coming back to the game.
#include "Played.h"
#include "app/DataCenter/MissionData.h"
#include "login.pb.h"
#include "server/save.pb.h"

namespace {

struct Sleep : Played {
    Sleep() : Played({.time = at({2024, 5, 18, 22})}) {}  // a Saturday
    template <class Absence>
    std::int64_t earnedDuring(Absence absence) {
        const auto before = record().info().gold();
        absence();
        return record().info().gold() - before;
    }
};

TEST_F(Sleep, ANightAsleepEarnsAsMuchAsOneWithTheGameClosed) {
    const auto asleep = earnedDuring([this] {
        jump(9 * hour);
        waitFor("AtlasLabel_gold");
        tap("Button_YES");
    });
    const auto closed = earnedDuring([this] {
        endClient();
        server.advance(9 * hour);
        restartClient();
    });
    EXPECT_GT(asleep, 0);
    EXPECT_EQ(asleep, closed);
}

// The first device keeps its connection all night, and the server tells it of midnight.
TEST_F(Sleep, WhoPlaysOnAnotherDeviceIsPaidForTheSleepOfTheFirstAndNotForItsWaking) {
    enum First { asleep, closed, awake };
    std::map<First, std::int64_t> earned;
    for (const First first : {asleep, closed, awake}) {
        earned[first] = earnedDuring([=, this] {
            wire::CLogin login = sent<wire::CLogin>().back();
            login.set_user_id(RoleData->user_id);
            endClient();
            Player device(server);
            if (first != closed) device.ask<wire::SLogin>(login);
            for (double slept = 0; slept < 8 * hour; slept += minute) {
                server.advance(minute);
                if (first == awake) device.ask<wire::SHeartBeat>(wire::CHeartBeat());
            }
            restartClient();
        });
    }
    EXPECT_EQ(earned[asleep], earned[closed]);
    EXPECT_EQ(earned[awake], 0);
}

TEST_F(Sleep, AMondayAsleepBringsTheMissionsOfTheNewWeek) {
    jumpTo({2024, 5, 21, 10});
    settle();
    ASSERT_FALSE(MissionData->weekMissionData.empty());
    for (const auto& mission : MissionData->weekMissionData)
        EXPECT_GE(mission.begin_time(), at({2024, 5, 20})) << mission.mission_id();
}

}  // namespace
