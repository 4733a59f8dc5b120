#pragma once

#include <optional>

#include "rules/tables/PetRows.h"

namespace pets {

// Outside the job that suits it, a pet is half as able.
inline double abilityAt(int job, int career, double ability) { return career == job ? ability : ability / 2; }

// The favour level up to which a chef or a waiter may grow, if the manager has `spare` leadership left. If none is
// left, there is no limit.
inline std::optional<int> highestLevelLed(const PetRow& pet, int level, double spare) {
    const int surplus = static_cast<int>(spare);
    if (surplus <= 0) return {};
    return level + (pet.ability_grow > 0 && surplus > pet.ability_grow ? surplus / pet.ability_grow : 0);
}

}  // namespace pets
