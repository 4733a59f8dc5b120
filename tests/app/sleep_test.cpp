// A device that sleeps with the game open: waking up is coming back.
#include "Played.h"
#include "app/DataCenter/MissionData.h"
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

TEST_F(Sleep, AMondayAsleepBringsTheMissionsOfTheNewWeek) {
    jumpTo({2024, 5, 21, 10});
    settle();
    ASSERT_FALSE(MissionData->weekMissionData.empty());
    for (const auto& mission : MissionData->weekMissionData)
        EXPECT_GE(mission.begin_time(), at({2024, 5, 20})) << mission.mission_id();
}

}  // namespace
