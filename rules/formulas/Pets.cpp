#include "rules/formulas/Pets.h"

#include <algorithm>
#include <cmath>

#include "rules/Ids.h"

namespace pets {

const PetBreakRow* breakBonus(std::span<const PetBreakRow> breaks, int advance) {
    const int level = std::min(advance, Max_Break_level);
    const auto row = std::find_if(breaks.begin(), breaks.end(), [&](const auto& b) { return b.break_level == level; });
    return row == breaks.end() ? nullptr : &*row;
}

std::string_view qualityName(int quality) {
    static constexpr std::array<std::string_view, 5> names = {"N", "R", "SR", "UR", "MR"};
    return names.at(quality - 1);
}

// A pet keeps the experience that it gains beyond the highest level that the team allows, until the team allows more.
Favour afterTreat(Favour now, std::int64_t favour, std::span<const PetExpRow> levels, int highest) {
    now.exp += favour;
    const int end = std::min(highest, static_cast<int>(levels.size()));
    while (now.level < end && now.exp >= levels[now.level].favour_exp) now.exp -= levels[now.level++].favour_exp;
    return now;
}

std::int64_t favourNeeded(std::span<const PetExpRow> levels, int level) {
    return levels[std::min<std::size_t>(level, levels.size() - 1)].favour_exp;
}

int levelOpeningSkillSlot(std::span<const PetExpRow> levels, int slot) {
    for (const auto& row : levels)
        if (row.skill_num == slot) return row.favour_level;
    return 0;
}

std::array<UniqueSkill, 3> uniqueSkills(const PetRow& pet) {
    return {{{pet.unique_skill1, pet.favor_lv1, pet.activate_prop1, pet.activate_propnum1},
             {pet.unique_skill2, pet.favor_lv2, pet.activate_prop2, pet.activate_propnum2},
             {pet.unique_skill3, pet.favor_lv3, pet.activate_prop3, pet.activate_propnum3}}};
}

const PetFaceRow* drawReaction(std::span<const PetFaceRow* const> reactions, int level, const Dice& dice) {
    const auto reached = std::find_if(reactions.begin(), reactions.end(), [&](auto* r) { return r->favour > level; });
    std::int64_t weights = 0;
    for (auto reaction = reactions.begin(); reaction != reached; ++reaction)
        weights += std::max((*reaction)->weight, 0);
    if (weights == 0) return nullptr;
    std::int64_t drawn = dice(1, weights);
    for (auto reaction = reactions.begin(); reaction != reached; ++reaction)
        if ((drawn -= std::max((*reaction)->weight, 0)) <= 0) return *reaction;
    return nullptr;
}

}  // namespace pets

namespace effects {

bool isPercent(int type) {
    static constexpr std::array types = {2, 4, 6, 8, 10, 12, 13, 15, 16, 17, 19, 22, 24, 25, 27, 29, 31, 32, 33};
    return std::binary_search(types.begin(), types.end(), type);
}

std::string describe(std::string_view stem, int type, int value) {
    std::string text(stem);
    if (type == CHEAPER_QUALITY || type == CHEAPER_MATERIAL) return text;
    text += std::to_string(value);
    if (isPercent(type)) text += '%';
    return text;
}

}  // namespace effects

double recruitment::rateOf(const SummonRateRow& row, std::span<const SummonRateRow* const> quality,
                           std::span<const int> favoured) {
    const auto weight = [favoured](const SummonRateRow& entry) {
        return std::stod(entry.rate) * timesAsOften(favoured, entry.pet_id);
    };
    double all = 0, usual = 0;
    for (const auto* entry : quality) all += weight(*entry), usual += std::stod(entry->rate);
    return std::round(100 * usual * weight(row) / all) / 100;
}
