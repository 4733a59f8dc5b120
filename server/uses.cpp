// Items that are used up: treats, items that make a pet loyal, and packs.
#include <algorithm>
#include <vector>

#include "server/growth.h"
#include "server/pets.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/staff.h"
#include "server/world.h"

namespace {

constexpr int mostPacks = 999;  // how many packs can be opened at once

wire::PetData& petOfSpecies(Visit& visit, int pet_id, int species) {
    wire::PetData& pet = ownPet(visit.player, pet_id);
    if (visit.game.tables.st_pet.at(pet_id).species_type != species) throw Refused{wire::BAD_REQUEST};
    return pet;
}

// The pet eats no more than it needs for the last level, or for the highest one that the manager can lead. The player
// keeps the other treats.
void feed(Visit& visit, const PropRow& treat, const wire::CUseProp& request) {
    wire::PetData& pet = petOfSpecies(visit, request.param(), treat.use_value1);
    const auto& levels = visit.game.tables.st_pet_exp;
    const int top = levels.countFromOne();
    const int highest = std::min(highestLevelInTeam(visit.game.tables, visit.player, pet).value_or(top), top);
    if (pet.level() >= highest) throw Refused{highest < top ? wire::TEAM_LEAD_POINT_ONT_ENOUGH : wire::LIMIT_REACHED};

    std::int64_t room = -pet.exp();
    for (int level = pet.level() + 1; level <= highest; ++level) room += levels.at(level).favour_exp;
    const std::int64_t each = std::max(treat.use_value2, 1);
    const int eaten = static_cast<int>(std::clamp<std::int64_t>((room + each - 1) / each, 1, request.num()));
    pay(visit, treat.config_id, eaten);
    gainFavour(visit, pet, each * eaten, highest);
    visit.tell(happened::PetFed{pet.pet_id(), eaten});
}

void raiseLoyalty(Visit& visit, const PropRow& item, const wire::CUseProp& request, wire::SUseProp& reply) {
    wire::PetData& pet = petOfSpecies(visit, request.param(), item.config_id == ITEM_DOG_LOYALTY ? DOG : CAT);
    if (pet.fidelity() >= pets::maxLoyalty) throw Refused{wire::LIMIT_REACHED};
    pay(visit, item.config_id, request.num());
    pet.set_fidelity(std::min(pet.fidelity() + item.use_value2 * request.num(), pets::maxLoyalty));
    reply.set_param1(pet.pet_id());
    reply.set_param2(pet.fidelity());
}

// A pack holds as many rewards as its `use_value2` says, but at least one. Equal rewards are listed as one.
void openPacks(Visit& visit, const PropRow& pack, int count, wire::SUseProp& reply) {
    if (count > mostPacks) throw Refused{wire::LIMIT_REACHED};
    pay(visit, pack.config_id, count);
    auto& found = *reply.mutable_reward_datas();
    for (int draws = count * std::max(pack.use_value2, 1); draws > 0; --draws) {
        const wire::RewardItemData drawn = drawFromPool(visit, pack.use_value1);
        const auto same = std::ranges::find_if(found, [&](const wire::UsePropReward& listed) {
            return listed.type() == drawn.reward_type() && listed.reward_id() == drawn.item_id();
        });
        wire::UsePropReward& entry = same == found.end() ? *found.Add() : *same;
        entry.set_type(drawn.reward_type());
        entry.set_reward_id(drawn.item_id());
        entry.set_reward_num(drawn.number() < 0 ? drawn.number() : entry.reward_num() + drawn.number());
    }
    for (const auto& entry : found) grant(visit, entry.type(), entry.reward_id(), entry.reward_num());
}

wire::SUseProp useProp(Visit& visit, const wire::CUseProp& request) {
    const PropRow* item = visit.game.tables.st_prop.find(request.prop_id());
    if (!item || !item->is_use || request.num() < 1) throw Refused{wire::BAD_REQUEST};
    wire::SUseProp reply;
    reply.set_prop_id(item->config_id);
    if (item->config_id == ITEM_DOG_LOYALTY || item->config_id == ITEM_CAT_LOYALTY) {
        raiseLoyalty(visit, *item, request, reply);
    } else if (item->use_type == TREAT) {
        feed(visit, *item, request);
    } else if (item->use_type == GIFT_PACK || item->use_type == RECIPE_BOOK) {
        openPacks(visit, *item, request.num(), reply);
    } else {
        throw Refused{wire::BAD_REQUEST};
    }
    return reply;
}

const Domain domain("uses", [](Duties& duties) { duties.answer(useProp); });

}  // namespace
