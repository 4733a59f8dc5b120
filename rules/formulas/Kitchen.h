#pragma once

#include <algorithm>
#include <cstdint>

#include "rules/formulas/Tastes.h"

// Reads the kitchen's records, as they are stored and sent.
namespace kitchen {

inline constexpr int forEver = -1;

// Returns for how many more seconds a stock can be used, if it keeps for `seconds` from `since`. 0 once it has run out,
// or `forEver`.
inline std::int64_t timeLeft(std::int64_t seconds, std::int64_t since, std::int64_t now) {
    return seconds == forEver ? forEver : std::max<std::int64_t>(0, since + seconds - now);
}

inline bool lasts(std::int64_t timeLeft, std::int64_t seconds) { return timeLeft == forEver || timeLeft >= seconds; }

template <class FoodData>
Tastes tastesOf(const FoodData& dish) {
    return {dish.tart(), dish.sweet(), dish.peppery(), dish.salty(), dish.fresh()};
}

}  // namespace kitchen
