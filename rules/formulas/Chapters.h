#pragma once

#include <algorithm>
#include <span>

#include "rules/Ids.h"
#include "rules/formulas/Tastes.h"
#include "rules/tables/RestaurantRows.h"

namespace chapters {

enum class Lock { open, restaurantLevel, playerLevel };
// What still keeps the player from choosing a chapter.
inline Lock lockOf(const ChapterRow& chapter, int restaurantLevel, int playerLevel) {
    if (restaurantLevel < chapter.res_lv_limit) return Lock::restaurantLevel;
    if (playerLevel < chapter.player_lv_limit) return Lock::playerLevel;
    return Lock::open;
}

// The level on a chapter's badge: the player's, where the restaurant's can grow no further.
struct Badge {
    int level;
    bool ofPlayer;
};
inline Badge badgeOf(const ChapterRow& chapter) {
    if (chapter.res_lv_limit >= Max_CT_Level && chapter.player_lv_limit != 0) return {chapter.player_lv_limit, true};
    return {chapter.res_lv_limit, false};
}

// What even the poorest guest can pay; and what a dish is offered at, unless its owner wants something else.
inline int purseOf(const ChapterRow& chapter) { return chapter.gold - chapter.gold_flaot; }
inline int fullestPurseOf(const ChapterRow& chapter) { return chapter.gold + chapter.gold_flaot; }
inline int offerPrice(const ChapterRow& chapter, int recommended) { return std::min(recommended, purseOf(chapter)); }

// How many percent more guests come for a menu: each taste counts once, when any dish has it as they like it.
inline int percentDrawnBy(std::span<const Tastes> menu, const ChapterRow& chapter) {
    const auto liked = tasteRanges(chapter);
    int percent = 0;
    for (int taste = SOUR; taste < TASTE_COUNT; ++taste) {
        const auto pleases = [&](const Tastes& dish) { return liked[taste].holds(dish[taste]); };
        if (std::ranges::any_of(menu, pleases)) percent += liked[taste].add;
    }
    return percent;
}

}  // namespace chapters
