// New pets, drawn for tickets.
//
// Each draw picks a row of st_summon, then a row of its st_reward_pool. tools/scripts/tables/summon_rate.py writes the
// published chances from the same weights: run it after changing either, or a test fails.
#include "server/recruitment.h"

#include <algorithm>

#include "engine/Strings.h"
#include "rules/formulas/Pets.h"
#include "server/activities.h"
#include "server/chat.h"
#include "server/dice.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

constexpr int newsworthy = 4;  // from this quality on, the whole town hears of a recruit

// Gives the player what was drawn. A skin comes with its pet, so that every draw brings a pet, even if the player has
// the skin already.
void welcome(Visit& visit, const wire::RewardItemData& drawn, wire::SPetSummon& reply) {
    const auto bring = [&](int kind, int id) {
        grant(visit, kind, id, 1);
        *reply.add_rewards() = reward(kind, id, 1);
    };
    const int id = drawn.item_id();
    bring(RW_HERO, pets::petOfSkin(id));
    if (drawn.reward_type() == RW_ICON_RIM && !std::ranges::count(visit.player.skins(), id)) bring(RW_ICON_RIM, id);

    const PetRow& pet = visit.game.tables.st_pet.at(pets::petOfSkin(id));
    if (pet.quality < newsworthy) return;
    const std::string newcomer = std::string(pets::qualityName(pet.quality)) + " " + pet.pet_name;
    announce(visit, chats::recruitmentNotice,
             engine::formatText(visit.game.say("%s에 %s 직원이 왔어요!"), visit.player.info().name(), newcomer));
}

// The pets that are drawn more often. The player draws with the chances that he was shown, even if another activity has
// begun since. An activity counts with all of its pets or not at all, so that no client can make up better chances.
std::vector<int> favouredAsTold(Visit& visit, const wire::CPetSummon& request) {
    const auto isIn = [](const auto& pets) {
        return [&pets](int pet_id) { return std::ranges::count(pets, pet_id) > 0; };
    };
    std::vector<Activity> told = runningActivities(visit);
    std::erase_if(told, [&](const Activity& activity) {
        return !std::ranges::all_of(activity.file.pets, isIn(request.favoured()));
    });
    std::vector<int> favoured = favouredPets(told);
    if (!std::ranges::all_of(request.favoured(), isIn(favoured))) throw Refused{wire::CHANCES_CHANGED};
    return favoured;
}

wire::SPetSummon summon(Visit& visit, const wire::CPetSummon& request) {
    const int draws = request.num();
    if (draws != 1 && draws != 10) throw Refused{wire::BAD_REQUEST};
    const auto pool = visit.game.tables.st_summon.find(request.pool_id());
    if (!recruitment::isOpen(pool, visit.player.restaurant().level())) throw Refused{wire::NOT_OPEN};
    const std::vector<int> favoured = favouredAsTold(visit, request);
    const SummonRow& price = pool.front();
    pay(visit, price.prop1, std::int64_t{price.prop_num1} * draws);
    if (price.prop2) pay(visit, price.prop2, std::int64_t{price.prop_num2} * draws);

    wire::SPetSummon reply;
    for (int draw = 0; draw < draws; ++draw) welcome(visit, drawRecruit(visit, request.pool_id(), favoured), reply);
    visit.player.mutable_restaurant()->set_summon_num(visit.player.restaurant().summon_num() + draws);
    visit.tell(happened::PetsDrawn{request.pool_id(), draws});
    return reply;
}

const Domain domain("recruitment", [](Duties& duties) { duties.answer(summon); });

}  // namespace

std::vector<int> favouredPets(const std::vector<Activity>& running) {
    std::vector<int> pets;
    for (const Activity& activity : running) {
        if (activity.type == TIME_RECRUIT)
            pets.insert(pets.end(), activity.file.pets.begin(), activity.file.pets.end());
    }
    return pets;
}

wire::RewardItemData drawRecruit(Visit& visit, int pool_id, const std::vector<int>& favoured) {
    const int level = visit.player.restaurant().level();
    const auto weight = [level](const SummonRow& row) { return row.res_level <= level ? row.weight : 0; };
    const SummonRow* row = drawByWeight(visit.game, visit.game.tables.st_summon.find(pool_id), weight);
    if (!row) throw Refused{wire::NOT_OPEN};
    return drawFromPool(visit, row->rewardpool_id,
                        [&favoured](int id) { return recruitment::timesAsOften(favoured, id); });
}

std::string chancesPage(const Tables& tables, const std::vector<int>& favoured) {
    std::string page = "<!doctype html><meta charset=utf-8><meta name=viewport content='width=device-width'>";
    int pool = 0, quality = 0;
    for (const SummonRateRow& row : tables.st_summon_rate) {
        if (std::exchange(pool, row.summon_id) != row.summon_id) {
            page += "<h1>" + tables.st_prop.at(tables.st_summon.find(pool).front().prop1).name + "</h1>";
            quality = 0;
        }
        if (std::exchange(quality, row.quality) != row.quality)
            page +=
                "<h2>" + std::string(pets::qualityName(quality)) + ": " + std::to_string(row.quality_rate) + "%</h2>";
        std::vector<const SummonRateRow*> sameQuality;
        for (const SummonRateRow& other : tables.st_summon_rate) {
            if (other.summon_id == row.summon_id && other.quality == row.quality) sameQuality.push_back(&other);
        }
        const int pet_id = pets::petOfSkin(row.pet_id);
        page += "<p>" + tables.st_pet_skin.at(pet_id, row.pet_id).skin_name + ": " +
                engine::numberText(recruitment::rateOf(row, sameQuality, favoured)) + "%";
    }
    return page;
}
