// The player's own record: progress in the tutorial, and rewards for reading help screens.
#include <algorithm>
#include <bit>

#include "rules/formulas/Player.h"
#include "rules/formulas/Tutorial.h"
#include "server/edition.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

constexpr int furnitureGold = 188888;
constexpr int helpScreens = 12;

void givePetWithTreats(Visit& visit) {
    if (!findPet(visit.player, tutorial::lessonPet))
        grant(visit, RW_HERO, tutorial::lessonPet, 1);  // a mission has usually brought it
    give(visit, tutorial::lessonTreat, tutorial::lessonTreats);
}

// The client may report a step of the tutorial late or leave some out, but the tutorial never goes back.
wire::SSetGuide setGuide(Visit& visit, const wire::CSetGuide& request) {
    auto& info = *visit.player.mutable_info();
    const int before = info.guide();
    if (request.guide() <= before) return {};
    info.set_guide(request.guide());
    const auto passes = [&](int step) { return before < step && request.guide() >= step; };
    if (passes(tutorial::furnitureLesson)) give(visit, PROP_GOLD_ID, furnitureGold);
    if (servedEdition().hasLessons && passes(tutorial::petLesson)) givePetWithTreats(visit);
    return {};
}

// Earlier versions gave the pet and its treats only if the client reported the step `petLesson` itself. Players whose
// client left it out get them now. Treats that are eaten up stay on the list, so nobody gets them twice.
void makeUpForTreats(Visit& visit, const happened::LoggedIn&) {
    if (!servedEdition().hasLessons || visit.player.info().guide() < tutorial::petLesson) return;
    if (!std::ranges::count(visit.player.props(), tutorial::lessonTreat, &wire::PropItemData::prop_id))
        givePetWithTreats(visit);
}

wire::SGetHelpReward getHelpReward(Visit& visit, const wire::CGetHelpReward& request) {
    if (!servedEdition().hasHelpButtons) throw Refused{wire::NOT_OPEN};
    const auto screen = unsigned(request.help_id());
    auto& info = *visit.player.mutable_info();
    if (!std::has_single_bit(screen) || screen >= 1u << helpScreens) throw Refused{wire::NOT_FOUND};
    if (info.help_reward() & screen) throw Refused{wire::ALREADY_DONE};
    info.set_help_reward(info.help_reward() | screen);
    give(visit, PROP_BLUE_DIAMOND_ID, player::helpReward);
    wire::SGetHelpReward reply;
    reply.set_help_id(request.help_id());
    return reply;
}

const Domain domain("player", [](Duties& duties) {
    duties.answer(setGuide);
    duties.answer(getHelpReward);
    duties.hear(makeUpForTreats);
});

}  // namespace
