#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "rules/Ids.h"
#include "rules/formulas/Recipes.h"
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

// What even the poorest guest can pay, and the richest.
inline int purseOf(const ChapterRow& chapter) { return chapter.gold - chapter.gold_flaot; }
inline int fullestPurseOf(const ChapterRow& chapter) { return chapter.gold + chapter.gold_flaot; }

// What is recommended for a dish, and asked unless its owner wants something else.
struct Offer {
    int grade = 0, price = 0;  // none below the lowest grade
};
// The price of its grade or, where not every `purse` holds as much, what they all do; but never less than its
// ingredients cost, whatever the staff knows to save.
inline Offer offerOf(int purse, const MenuRow& recipe, std::int64_t score,
                     std::span<const recipes::Material> ingredients) {
    const int grade = recipes::gradeOf(recipe, score);
    if (grade == 0) return {};
    const auto cost = static_cast<int>(recipes::cost(ingredients, [](const MaterialRow&) { return 0; }));
    return {grade, std::max(std::min(recipes::priceOf(recipe, grade), purse), cost)};
}
// What is asked for a dish on the menu that has become another. A price of the owner's own stays, unless a higher grade
// brings more, or a lower one would bring nobody.
inline int priceAfterChange(int asked, Offer before, Offer now) {
    if (asked == before.price || now.grade < before.grade) return now.price;
    return now.grade == before.grade ? asked : std::max(asked, now.price);
}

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
