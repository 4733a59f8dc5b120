// tools/month [DAYS [SEED [EDITION [HABIT]]]]: a simulated player plays for DAYS days, thirty by default. He keeps a
// diary, and lists at the end what has earned how much. EDITION is a name of rules/Edition.h. With a HABIT he is greedy
// (asks for as much as guests have), miserly (pays his staff nothing) or spending (spends money, on one evening).
#include <cstdlib>
#include <map>
#include <string>

#include "Owner.h"

namespace {

int days = 30;

const std::map<std::string, Owner::Habit> habits{
    {"greedy", Owner::Habit::greedy}, {"miserly", Owner::Habit::miserly}, {"spending", Owner::Habit::spending}};

bool read(int argc, char** argv) {
    if (argc > 1) days = std::atoi(argv[1]);
    if (argc > 2) Owner::seed = std::atoi(argv[2]);
    if (argc > 5 || days < 1 || (argc > 3 && !editionNamed(argv[3])) || (argc > 4 && !habits.contains(argv[4])))
        return false;
    if (argc > 3) Owner::edition = editionNamed(argv[3])->country;
    if (argc > 4) Owner::habit = habits.at(argv[4]);
    return true;
}

}  // namespace

TEST_F(Owner, IsNeverStuckAndAlwaysHasAGoal) { live(days); }

int main(int argc, char** argv) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleTest(&argc, argv);
    if (!read(argc, argv))
        return std::printf("usage: month [DAYS [SEED [EDITION [HABIT]]]]\nEDITION: %s\n", namesOfEditions().c_str()), 2;
    return RUN_ALL_TESTS();
}
