// tools/month [DAYS [SEED]]: a player who never pays plays so many days, thirty unless told, and keeps a diary.
#include <cstdlib>

#include "Owner.h"

namespace {
int days = 30;
}

TEST_F(Owner, IsNeverStuckAndAlwaysHasAGoal) { live(days); }

int main(int argc, char** argv) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleTest(&argc, argv);
    if (argc > 1) days = std::atoi(argv[1]);
    if (argc > 3 || days < 1) return std::puts("usage: month [DAYS [SEED]]"), 2;
    if (argc > 2) Owner::seed = std::atoi(argv[2]);
    return RUN_ALL_TESTS();
}
