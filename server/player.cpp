// The player's own record: progress in the guide, help screens.
#include <bit>

#include "rules/formulas/Player.h"
#include "rules/formulas/Tutorial.h"
#include "server/edition.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

// Only in Japan the guide stops here, to show how a new pet is fed.
constexpr int furnitureGold = 188888;
constexpr int helpScreens = 12;

// The guide may report a step late, but it never goes back.
wire::SSetGuide setGuide(Visit& visit, const wire::CSetGuide& request) {
    auto& info = *visit.player.mutable_info();
    if (request.guide() <= info.guide()) return {};
    info.set_guide(request.guide());
    if (request.guide() == tutorial::furnitureLesson) give(visit, PROP_GOLD_ID, furnitureGold);
    if (request.guide() == tutorial::petLesson) {
        if (!findPet(visit.player, tutorial::lessonPet))
            grant(visit, RW_HERO, tutorial::lessonPet, 1);  // a mission has usually brought it
        give(visit, tutorial::lessonTreat, tutorial::lessonTreats);
    }
    return {};
}

wire::SGetHelpReward getHelpReward(Visit& visit, const wire::CGetHelpReward& request) {
    if (!servedEdition().paysForHelp) throw Refused{wire::NOT_OPEN};  // no other edition has help buttons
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
});

}  // namespace
