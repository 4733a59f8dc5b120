#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Dice.h"
#include "rules/Ids.h"
#include "rules/tables/PetRows.h"

namespace pets {

inline constexpr int maxLoyalty = 100;
inline constexpr int lowLoyalty = 60;  // below it a pet looks worried, and brings fewer guests and tips

// A pet's values without what skills, notes and breaks add. `level` is its favour level.
inline int leadership(const PetRow& pet, int level) { return pet.guide_initial + (level - 1) * pet.guide_grow; }
inline int ability(const PetRow& pet, int level) { return pet.ability_initial + (level - 1) * pet.ability_grow; }
inline int salary(const PetRow& pet, int level) { return pet.salary_initial + (level - 1) * pet.salary_grow; }

// Returns what a pet's breaks add to its values, or null. `breaks` are the rows for the pet's own quality, whatever
// skin it wears: ConfigData->st_pet_break.find(quality).
const PetBreakRow* breakBonus(std::span<const PetBreakRow> breaks, int advance);

// "N", "R", "SR", "UR" and "MR" for the qualities 1 to 5.
std::string_view qualityName(int quality);

// A skin's id is its pet's id, alone or followed by two digits.
inline int petOfSkin(int skin_id) { return skin_id > 9999 ? skin_id / 100 : skin_id; }

struct Favour {
    int level = 1;
    std::int64_t exp = 0;  // within the level
    friend bool operator==(const Favour&, const Favour&) = default;
};
// A pet's level and experience after a treat. `levels` is ConfigData->st_pet_exp; a staff team may allow less than its
// top level.
Favour afterTreat(Favour now, std::int64_t favour, std::span<const PetExpRow> levels, int highest);
// The experience that fills the bar of this level. At the top level, whose bar is full, it's the number in that level's
// own row.
std::int64_t favourNeeded(std::span<const PetExpRow> levels, int level);

// The favour level that opens a skill slot.
int levelOpeningSkillSlot(std::span<const PetExpRow> levels, int slot);

// The three skills that only this pet can learn.
struct UniqueSkill {
    int skill_id, favourLevel, prop_id, propNumber;
};
std::array<UniqueSkill, 3> uniqueSkills(const PetRow& pet);

// Draws how a pet reacts to a touch. `reactions` are those of the pet and the touched place, by rising favour. Nothing
// when it has none for this level.
const PetFaceRow* drawReaction(std::span<const PetFaceRow* const> reactions, int level, const Dice& dice);

}  // namespace pets

// Skills, notes and adverts share these effects.
namespace effects {

enum Effect_Type : int {
    LEADERSHIP = 1,
    LEADERSHIP_PERCENT = 2,
    DISH_COLOR = 3,  // then smell, taste and quantity; each in points, followed by its percent
    DISH_COLOR_PERCENT = 4,
    DISH_SMELL = 5,
    DISH_SMELL_PERCENT = 6,
    DISH_TASTE = 7,
    DISH_TASTE_PERCENT = 8,
    DISH_QUANTITY = 9,
    DISH_QUANTITY_PERCENT = 10,
    PATIENCE = 11,
    PATIENCE_PERCENT = 12,
    GOOD_REVIEW_PERCENT = 13,
    SALES = 14,
    SALES_PERCENT = 15,
    CUSTOMER_SPEED_PERCENT = 16,
    OWN_SPEED_PERCENT = 17,
    CUSTOMERS_PERCENT = 19,
    OWN_SALARY = 23,
    OWN_SALARY_PERCENT = 24,
    ALL_SALARIES = 30,
    ALL_SALARIES_PERCENT = 31,
    ALL_SPEED_PERCENT = 33,
    CHEAPER_QUALITY = 47,   // materials of the quality in the value cost 1 less
    CHEAPER_MATERIAL = 48,  // the material whose id is the value costs 1 less
};

// Returns an attribute raised by points and then by a percentage, rounded down. A badly made dish has attributes below
// 0, and keeps them.
constexpr int raised(int value, int more, int morePercent) {
    const auto hundredths = std::int64_t{value + more} * (100 + morePercent);
    return static_cast<int>(hundredths / 100 - (hundredths % 100 < 0));
}
constexpr int lowered(int value, int less, int lessPercent) {
    return raised(std::max(value - less, 0), 0, -std::min(lessPercent, 100));
}

bool isPercent(int type);
// Returns the text of an effect: `stem`, followed by the value, and by "%" if that is a percentage.
std::string describe(std::string_view stem, int type, int value);

inline constexpr int anyJob = WAITER + 1;  // in `career_limit`, in place of a StaffJob
// Whether a skill works in a job; exclusive skills and notes always do.
inline bool worksAs(const SkillRow& skill, int job) {
    return skill.career_limit == job || skill.career_limit == anyJob;
}

// How much less gold a unit of a material costs, thanks to the notes that the staff has learned.
template <class Material>
int discount(const Material& material, std::span<const NoteRow* const> learned) {
    int gold = 0;
    for (const auto* note : learned)
        gold += (note->effect1 == CHEAPER_QUALITY && note->effect2 == material.quality) ||
                (note->effect1 == CHEAPER_MATERIAL && note->effect2 == material.config_id);
    return gold;
}

// How many items it costs to roll a skill again that has been rolled `rolledBefore` times.
inline int rerollPrice(const SkillExchangeRow& price, int rolledBefore) {
    return static_cast<int>(
        std::min<std::int64_t>(price.initial_num + std::int64_t{price.grow_num} * rolledBefore, price.max_num));
}

}  // namespace effects

namespace recruitment {

// Whether a recruitment pool has a page. It has one once the restaurant's level allows anything in it.
inline bool isOpen(std::span<const SummonRow> pool, int restaurantLevel) {
    for (const auto& row : pool)
        if (row.res_level <= restaurantLevel && row.weight > 0) return true;
    return false;
}

// While a recruiting activity runs, its pets come this many times as often as the others of their quality.
inline constexpr int favour = 2;
inline int timesAsOften(std::span<const int> favoured, int pet_or_skin_id) {
    return std::ranges::count(favoured, pets::petOfSkin(pet_or_skin_id)) ? favour : 1;
}
// The published chance of one row among those of its pool and quality, in percent with two decimals.
double rateOf(const SummonRateRow& row, std::span<const SummonRateRow* const> quality, std::span<const int> favoured);

}  // namespace recruitment
