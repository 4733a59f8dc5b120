#pragma once

#include <array>
#include <cstdint>

#include "rules/Days.h"
#include "rules/formulas/Recipes.h"
#include "rules/formulas/Tastes.h"
#include "rules/tables/PlayerRows.h"
#include "rules/tables/RecipeRows.h"

// The cooking league, and the grades in which restaurants are rated.
namespace league {

inline constexpr int ctOpenLevel = 8;               // of the restaurant
inline constexpr int OPENTIME = 9, CLOSETIME = 21;  // hours of the server's day
inline bool isOpenAt(int hour) { return hour >= OPENTIME && hour < CLOSETIME; }

// The recipe each dish slot asks for; 0 closes the slot.
inline std::array<int, 5> slotRecipes(const ThemeLeagueRow& theme) {
    return {theme.theme_menu1, theme.theme_menu2, theme.theme_menu3, theme.theme_menu4, theme.theme_menu5};
}

// What the judges add to the score of a dish, in percent.
inline int bonus(const ThemeLeagueRow& theme, const Tastes& dish) {
    int percent = 0;
    const auto ranges = tasteRanges(theme);
    for (int taste = SOUR; taste < TASTE_COUNT; ++taste)
        if (ranges[taste].holds(dish[taste])) percent += ranges[taste].add;
    return percent;
}
// The same in the Japan edition, where the judges look at the recipe and not at the tastes.
inline int bonusForRecipe(const ThemeLeagueRow& theme, const MenuRow& menu) {
    return (menu.cuisine == theme.cuisine ? theme.cuisine_add : 0) +
           (menu.menu_id == theme.theme_menu1 ? theme.theme_menu1_add : 0);
}
inline std::int64_t judgedScore(std::int64_t score, int bonusPercent) { return score * (100 + bonusPercent) / 100; }

// Stars that a dish earns by its grade. A dish of the highest grade earns none: only its score counts.
inline int stars(int grade) { return std::array{0, 0, 0, 0, 0, 1, 1, 2, 2, 5, 5, 0}.at(grade); }
inline int starsInJapan(int grade) { return grade >= 5 ? grade - 3 : grade >= 3 ? 1 : 0; }

struct Verdict {
    int grade = 0, stars = 0;
    int bonus = 0;  // percent
    std::int64_t score = 0;
};
// Judges a dish. Without a theme, there is no bonus.
inline Verdict judge(const ThemeLeagueRow* theme, const MenuRow& menu, const Tastes& tastes, std::int64_t score,
                     bool japan) {
    const int grade = recipes::gradeOf(menu, score);
    const int added = !theme ? 0 : japan ? bonusForRecipe(*theme, menu) : bonus(*theme, tastes);
    return {grade, japan ? starsInJapan(grade) : stars(grade), added, judgedScore(score, added)};
}

// Rewards come by final rank or by stars.
inline bool isRankBand(const LeagueRewardRow& band) { return band.star_min == 0 && band.star_max == 0; }
inline bool isStarBand(const LeagueRewardRow& band) { return band.rank_min == 0 && band.rank_max == 0; }

// Weeks are settled on Friday at the closing time, and every fourth settlement ends a season. The first Friday of 1970
// was its second day.
inline constexpr std::int64_t week = 7 * secondsADay, firstSettlement = secondsADay + CLOSETIME * secondsAnHour;
inline constexpr std::int64_t season = 4 * week;
inline bool endsSeason(std::int64_t settlement) { return settlement / week % 4 == 0; }
// Returns the end of the season that runs at `shifted`. Both times are on the players' clock.
inline std::int64_t seasonEnd(std::int64_t shifted) {
    std::int64_t settlement = (shifted - firstSettlement) / week * week + firstSettlement;
    do settlement += week;
    while (!endsSeason(settlement));
    return settlement;
}

// The rank that counts on a rating board; 0 for a player who is not on it.
inline int boardRank(int rank, int boardSize) { return rank > 0 && rank <= boardSize ? rank : 0; }

// Whether a grade has a condition for promotion by rank, for demotion, and for staying. Promotion and demotion have
// none if their percentage is 0, or 100 and more. Staying has none if either percentage is over 100, or both are 0.
inline bool asksForRank(const LeagueRankRow& grade) { return grade.promote_effect >= 1 && grade.promote_effect < 100; }
inline bool canDemote(const LeagueRankRow& grade) { return grade.demote_effect >= 1 && grade.demote_effect < 100; }
inline bool canHold(const LeagueRankRow& grade) {
    return (grade.promote_effect > 0 || grade.demote_effect > 0) && grade.promote_effect <= 100 &&
           grade.demote_effect <= 100;
}

// Whether the player meets the conditions for promotion from this grade. If the grade asks for a rank, players who
// aren't on the board don't meet it.
inline bool meetsPromotion(const LeagueRankRow& grade, int popularity, int rank, int boardSize) {
    if (popularity < grade.popularity_need) return false;
    if (!asksForRank(grade)) return true;
    const int counted = boardRank(rank, boardSize);
    return counted > 0 && counted <= (std::int64_t{boardSize} * grade.promote_effect + 99) / 100;
}

// Whether the player is demoted from this grade. What counts is the share of the board that is ahead of him, so that
// the first is never demoted, however few compete.
inline bool meetsDemotion(const LeagueRankRow& grade, int rank, int boardSize) {
    return canDemote(grade) && boardRank(rank, boardSize) > 0 &&
           std::int64_t{rank - 1} * 100 >= std::int64_t{boardSize} * grade.demote_effect;
}

}  // namespace league
