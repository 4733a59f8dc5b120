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

// The level that a chapter requires, as its badge shows it. It is a restaurant level or, if the chapter requires the
// highest of those, a player level.
struct Badge {
    int level;
    bool ofPlayer;
};
inline Badge badgeOf(const ChapterRow& chapter) {
    if (chapter.res_lv_limit >= Max_CT_Level && chapter.player_lv_limit != 0) return {chapter.player_lv_limit, true};
    return {chapter.res_lv_limit, false};
}

// How much gold a chapter's poorest guest can pay, and its richest.
inline int purseOf(const ChapterRow& chapter) { return chapter.gold - chapter.gold_flaot; }
inline int fullestPurseOf(const ChapterRow& chapter) { return chapter.gold + chapter.gold_flaot; }

// The price that is recommended for a dish, and that applies unless its owner sets another one.
struct Offer {
    int grade = 0, price = 0;  // both 0 below the lowest grade
};
// The price for the dish's grade, or `purse` if that is less, so that every guest can pay it. It is never less than the
// ingredients cost without the staff's discounts.
inline Offer offerOf(int purse, const MenuRow& recipe, std::int64_t score,
                     std::span<const recipes::Material> ingredients) {
    const int grade = recipes::gradeOf(recipe, score);
    if (grade == 0) return {};
    const auto cost = static_cast<int>(recipes::cost(ingredients, [](const MaterialRow&) { return 0; }));
    return {grade, std::max(std::min(recipes::priceOf(recipe, grade), purse), cost)};
}
// The new price of a dish on the menu, after the dish has changed. A price that the owner has set stays, unless the
// grade has risen and brings more, or has fallen, so that no guests would come for the old price.
inline int priceAfterChange(int asked, Offer before, Offer now) {
    if (asked == before.price || now.grade < before.grade) return now.price;
    return now.grade == before.grade ? asked : std::max(asked, now.price);
}

// How many percent more guests come because of the menu. Each taste counts once, if any dish has as much of it as the
// chapter's guests like.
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
