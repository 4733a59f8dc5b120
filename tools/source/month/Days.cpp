// How the days go by, and what must hold at the end of each.
#include "ClientState.h"
#include "Owner.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetData.h"
#include "app/public/dialogs/Alert.h"
#include "engine/scene/Loop.h"
#include "reward.pb.h"
#include "scene.pb.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr Date firstDay{2024, 5, 15};
constexpr int firstWeekday = 2;  // Wednesday; Monday is 0
constexpr Vec2 besidePopups{600, 8};
constexpr double betweenChores = 5 * 60;
constexpr int patientDays = 6;
constexpr std::size_t unluckyDays = 2;  // how many days of the first month may pass without a finished main mission

const Node* guestWithAStory() {
    for (const auto& [id, team] : CTSearchCenter->teams()) {
        for (const Customer& guest : team.members) {
            if (guest.sitter && guest.record.story_id()) return guest.sitter.get();
        }
    }
    return nullptr;
}

}  // namespace

Owner::Owner()
    : Played({.edition = edition,
              .tutorial = true,
              .time = at(firstDay, edition) + 9 * 3600 + seed % 3600,
              .timeZone = "LOCAL" + std::to_string(-traits().zone)}) {
    longFrame = 0.5;
}

// Returns a day's sittings, usually three. On some days the owner is playing while something changes: the market gets
// new goods at four in the morning, the league closes at nine in the evening, and the chapter contest and the week end
// at midnight.
std::vector<Owner::Sitting> Owner::sittingsOf(int weekday) {
    constexpr double early = 8 * minute;
    std::vector<Sitting> sittings{{9 * hour, 15 * minute}, {13 * hour, 10 * minute, true}, {20 * hour, 15 * minute}};
    if (weekday == 3) sittings.insert(sittings.begin(), {4 * hour - early, 15 * minute});
    if (weekday == 4) sittings.back() = {21 * hour - early, 15 * minute};
    if (weekday == 5 || weekday == 6) sittings.push_back({day - early, 15 * minute, weekday == 5});
    return sittings;
}

void Owner::leaveFor(double seconds) {
    endClient();
    server.advance(seconds);
    restartClient();
    backToRestaurant();
}

void Owner::live(int days) {
    const bool drivesGuestsAway = habit == Habit::greedy;
    followTheHand();
    for (int today = 1; today <= days && !HasFatalFailure(); ++today) {
        SCOPED_TRACE(formatted("day {}", today));
        likedToday.clear();
        guestsBeforeToday = guests;
        for (bool isFirst = true; const Sitting& sitting : sittingsOf((firstWeekday + today - 1) % 7)) {
            const double away = double(at(firstDay, edition) - server.now()) + (today - 1) * day + sitting.begins;
            if (away > 0) booked("while away", [&] { leaveFor(away); });
            if (std::exchange(isFirst, false)) {
                backToRestaurant();
                EXPECT_TRUE(shows("mainMission/Image_bg1")) << "a morning without a goal";
            }
            sit(sitting);
        }
        if (habit == Habit::spending && today == 10) booked("purchases", [this] { spendMoney(); });
        expectProgress(today);
        writeDiary(today);
        expectTheSameAfterALogin();
        if (today == 30 && !drivesGuestsAway) expectEveryRecurringMissionDone();
        if (today == 30 && habit == Habit::fair) EXPECT_LE(daysWithoutAStep.size(), unluckyDays);
    }
    std::printf("no goal reached for up to %d days, and no step of the main road on the days %s\n", longestWait,
                testing::PrintToString(daysWithoutAStep).c_str());
    writeAccounts(days);
    if (days >= 30 && !drivesGuestsAway) expectOwnGuestsToEarnMost();
}

void Owner::followTheHand() {
    for (int turn = 0, quiet = 0; !me().hasFinishedGuide() || shows("GuideHand"); ++turn) {
        if (turn == 3000) throw std::runtime_error(formatted("stuck in the tutorial at {}: {}", me().guide, seen()));
        quiet = shows("GuideHand") || shows("Image_next") ? 0 : quiet + 1;
        if (shows("GuideHand"))
            tapAt(find("GuideHand").worldPosition());
        else if (shows("Image_next"))
            tapAt(middleOf("Image_next"));
        else if (quiet > 8 && me().guide == tutorial::petLesson)
            backToRestaurant();  // the lesson ends on the pets' screen, but only an open restaurant can grow
        pass(0.5);
    }
}

// Follows the lesson that the first visit of a screen may bring. Returns whether there was one, as it may end on
// another screen.
bool Owner::followLesson() {
    const auto isTaught = [this] { return shows("GuideHand") || shows("Image_next"); };
    if (!traits().hasLessons || !isTaught()) return false;
    for (int turn = 0, quiet = 0; quiet < 4; ++turn) {
        if (turn == 600) throw std::runtime_error("stuck in a lesson: " + seen());
        quiet = isTaught() ? 0 : quiet + 1;
        if (Alert->isUp()) {
            tapAt(middleOf("Button_OK"));
        } else if (isTaught()) {
            tapAt(shows("GuideHand") ? find("GuideHand").worldPosition() : middleOf("Image_next"));
        }
        pass(0.5);
    }
    return true;
}

const std::vector<Owner::Chore> Owner::uponArrival = {
    {"sign-in", &Owner::signIn},
    {"friends", &Owner::greetFriends},
    {"adverts", &Owner::advertise},
    {"market", &Owner::goToMarket},
};
const std::vector<Owner::Chore> Owner::chores = {
    {"missions", &Owner::claimMissions}, {"boxes", &Owner::openBoxes},          {"recruiting", &Owner::recruit},
    {"staff", &Owner::fillPosts},        {"staff", &Owner::improveStaff},       {"staff", &Owner::payStaff},
    {"treats", &Owner::feedStaff},       {"notes", &Owner::teachStaff},         {"skills", &Owner::rollSkills},
    {"dishes", &Owner::learnRecipes},    {"dishes", &Owner::developDishes},     {"menu", &Owner::writeMenu},
    {"furniture", &Owner::furnish},      {"furniture", &Owner::raiseFurniture}, {"missions", &Owner::claimMissions},
};
const std::vector<Owner::Chore> Owner::beforeLeaving = {
    {"league", &Owner::enterLeague},     {"friends", &Owner::sellAtAFriends}, {"activities", &Owner::joinActivities},
    {"missions", &Owner::claimMissions}, {"packs", &Owner::buyPacks},         {"packs", &Owner::buySkins},
};

void Owner::sit(const Sitting& sitting) {
    const int before = guests;
    NetEngine->registerCallback<wire::SUpdateCustomer>(
        [this](const wire::SUpdateCustomer& bills) {
            for (const auto& bill : bills.customer_datas()) guests += bill.ret() == 0 && bill.has_add_player_exp();
        },
        this, NetEngineModule::screens);
    backToRestaurant();
    readMail();
    doAll(uponArrival);
    for (double left = sitting.lasts; left > 0; left -= betweenChores) {
        chooseChapter(sitting.atActivity);
        doAll(chores);
        booked("own guests", [this] { watchGuests(betweenChores); });
    }
    doAll(beforeLeaving);
    if (habit != Habit::greedy) {
        EXPECT_GT(guests - before, sitting.lasts / minute) << "hardly a guest has paid. He sees " << seen();
    }
    network.requests.clear();
}

void Owner::doAll(std::span<const Chore> chores) {
    for (const auto& [name, chore] : chores) {
        booked(name, [this, chore] { (this->*chore)(); });
        backToRestaurant();
    }
}

void Owner::watchGuests(double seconds) {
    constexpr double glance = 10;
    for (; seconds > 0; seconds -= glance) {
        pass(glance);
        backToRestaurant();
        if (const Node* teller = guestWithAStory(); teller && tapIfThere(within(*teller, "Image_bg")))
            backToRestaurant();
    }
}

// Closes whatever has opened. It is a failure if something has no way out.
void Owner::backToRestaurant() {
    for (int attempt = 0; attempt < 200; ++attempt) {
        settle();
        if (!Alert->isUp() && canTap("Button_mission") && !shows("StoryLayer")) return;
        const auto ways = {"Button_OK",     "Button_YES",   "Image_xuanxiang1",
                           "Button_guanbi", "Button_close", "Button_sure"};
        const auto way = std::ranges::find_if(ways, [this](const char* name) { return canTap(name); });
        tapAt(way != ways.end() ? middleOf(*way) : besidePopups);
        pass(0.5);
    }
    throw std::runtime_error("no way leads back to the restaurant. He sees " + seen());
}

void Owner::writeDiary(int today) const {
    int bestGrade = 0;
    for (const auto& [menu_id, recipe] : MenuData->unlockMenuData)
        bestGrade = std::max(bestGrade, MenuData->getMenuScorePassScore(menu_id, recipe.max_score));
    std::printf(
        "day %2d  level %2d/%-3d  gold %8lld  diamonds %lld+%-4lld  chapter %2d  steps %2d  recipes %2zu (%-3s)  "
        "pets %2zu  guests %3d  popularity %d\n",
        today, me().ct_level, me().level, static_cast<long long>(me().gold), static_cast<long long>(me().pink_diamond),
        static_cast<long long>(me().blue_diamond), me().chapter_id, int(stepsDone), MenuData->unlockMenuData.size(),
        std::string(recipes::gradeName(bestGrade)).c_str(), PetData->getOwnData(PetDataModule::OWN_HAVE).size(),
        guests - guestsBeforeToday, me().Hot_num);
    std::fflush(stdout);
}

// Expects the owner to finish a main mission or an achievement every few days.
void Owner::expectProgress(int today) {
    const auto finished = [this](int mission_class) {
        return std::ranges::count(everFinished, mission_class,
                                  [](int mission_id) { return ConfigData->st_mission.at(mission_id).mission_type; });
    };
    const auto steps = finished(MISSION_TYPE_MAIN), reached = steps + finished(MISSION_TYPE_ECHIE);
    if (std::exchange(stepsDone, steps) == steps) daysWithoutAStep.push_back(today);
    if (std::exchange(goalsReached, reached) != reached) reachedOn = today;
    longestWait = std::max(longestWait, today - reachedOn);
    const MissionStateData* mission = MissionData->dueStep();
    EXPECT_LT(today - reachedOn, patientDays)
        << "no goal reached. Next on the main road: " << (mission ? mission->ShortDebugString() : "nothing");
}

void Owner::expectTheSameAfterALogin() {
    settle();
    const ClientState held = clientState();
    restartClient();
    EXPECT_THAT(differences(held, clientState()), testing::IsEmpty()) << "before and after a login";
}

void Owner::expectEveryRecurringMissionDone() const {
    const std::set recurring{MISSION_TYPE_LINE, MISSION_TYPE_EVERY, MISSION_TYPE_WEEK, MISSION_TYPE_LIMIT};
    for (const MissionRow& row : ConfigData->st_mission) {
        EXPECT_TRUE(!recurring.contains(Mission_Type(row.mission_type)) || everFinished.contains(row.mission_id))
            << "not once in a month: mission " << row.mission_id << ", " << row.mission_desc;
    }
}

// ---- what all chores use ----

bool Owner::canSpare(int prop_id, std::int64_t price) {
    return owned(prop_id) - price >= (prop_id == PROP_GOLD_ID ? 10'000 * me().ct_level : 0);
}

std::vector<const MissionRow*> Owner::missionsAskingFor(int type_id) {
    std::vector<const MissionRow*> rows;
    for (const MissionRow& row : ConfigData->st_mission) {
        const MissionStateData* mission =
            row.type_id == type_id ? MissionData->getOneMissionData(row.mission_id) : nullptr;
        if (mission && !mission->is_finsh() && row.mission_type != MISSION_TYPE_ECHIE) rows.push_back(&row);
    }
    return rows;
}

void Owner::touch(const Target& target) {
    for (int attempt = 0; attempt < 20; ++attempt) {
        try {
            return tap(target);
        } catch (const std::runtime_error&) {
            if (!shows(target)) throw;
            const auto ways = {"Button_OK", "Button_sure", "Button_YES", "Explainer/Button_close"};
            const auto way = std::ranges::find_if(ways, [this](const char* name) { return canTap(name); });
            tapAt(way != ways.end() ? middleOf(*way) : besidePopups);
        }
    }
    tap(target);
}

bool Owner::tapIfThere(const Target& target) {
    if (!canTap(target)) return false;
    touch(target);
    settle();
    return true;
}

// Opens a screen. A popup that opens under the owner's finger may take the tap, so he checks whether the screen has
// come, and tries again if it hasn't.
void Owner::open(const Target& button, const Target& onTheScreen) {
    for (int attempt = 0; attempt < 3; ++attempt, backToRestaurant()) {
        touch(button);
        if (!playUntil([&] { return shows(onTheScreen); }, 3)) continue;
        if (!followLesson()) return;
    }
    throw std::runtime_error(button.path + " opens nothing. He sees " + seen());
}

void Owner::confirm(const Target& target) {
    for (int attempt = 0; attempt < 3; ++attempt) {
        touch(target);
        if (playUntil([] { return Alert->isUp(); }, 1)) break;
    }
    for (int attempt = 0; attempt < 3; ++attempt) {
        touch("Button_YES");
        if (playUntil([] { return !Alert->isUp(); }, 1)) break;
    }
    step(0.1);
    settle();
}

void Owner::buy(int shop_id, int index, int count) {
    wire::CShopping purchase;
    auto& line = *purchase.add_buy_items();
    line.set_shop_id(shop_id);
    line.set_index(index);
    line.set_buy_num(count);
    ask<wire::SShopping>(purchase);
}

void Owner::use(int prop_id, int count, int pet_id) {
    wire::CUseProp request;
    request.set_prop_id(prop_id);
    request.set_num(count);
    request.set_param(pet_id);
    ask<wire::SUseProp>(request);
}
