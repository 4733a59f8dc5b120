#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "rules/formulas/Tastes.h"
#include "rules/tables/RecipeRows.h"

namespace recipes {

// Dishes are graded from 1 to 11.
inline constexpr int gradeCount = 11;
// The highest grade whose threshold the score reaches.
int gradeOf(const MenuRow& menu, std::int64_t score);
int lowestScore(const MenuRow& menu, int grade);
int priceOf(const MenuRow& menu, int grade);
// The grade's name, as players read it: "c", "b", "a", "a+" ... "ex".
std::string_view gradeName(int grade);

inline constexpr int cuisinesEverywhere = 5;  // cuisines after these have a tab only in Korea's recipe book

inline constexpr int slotCount = 5;         // dishes that are kept of one recipe
inline constexpr int longestDishName = 10;  // characters
inline constexpr int mostUnits = 3;         // of a seasoning

// What goes into a dish. For a main material, the player chooses only the quality.
struct Amount {
    int id = 0;  // in a recipe: the material's row of quality 1
    int number = 0;
};
std::vector<Amount> mainMaterials(const MenuRow& menu);

struct Material {
    const MaterialRow* row;
    int number;
};
struct Seasoning {
    const MaterialRow* row;
    int number;
    const MaterialGroupRow* suits;  // null if it neither helps nor harms
};

// The attributes of a dish: colour, smell, taste, quantity and shape.
using Attributes = std::array<int, 5>;
Attributes attributesOf(const MenuRow& menu);

// A dish that was developed from a recipe, before the player keeps it.
struct Dish {
    int score = 0;
    int grade = 0;
    Attributes attributes{};  // with the bonus of the recipe's level
    Tastes tastes{};          // displays end at highestTaste
};
// `level` is the recipe's level after this development. `tooMuch` is the factor of a seasoning beyond the amount that
// suits the recipe: ConfigData->st_const_data.number("match_overthreshold", -10).
Dish develop(const MenuRow& menu, int level, std::span<const Material> materials, std::span<const Seasoning> seasonings,
             int tooMuch);

// How far a recipe has come; level 0 while the player does not own it.
struct Progress {
    int level = 0;
    int exp = 0;
    friend bool operator==(const Progress&, const Progress&) = default;
};
// Returns the recipe's progress after a gain of `exp` points. A development brings one. `levels` is
// ConfigData->st_menu_lv.
Progress afterGain(Progress now, int exp, std::span<const MenuLevelRow> levels);
// What a recipe's level bar shows: the experience, and how much the level needs. At the top level, the bar of the level
// below is shown, full.
struct LevelBar {
    int exp, needed;
};
LevelBar levelBar(Progress now, std::span<const MenuLevelRow> levels);

// How much gold the ingredients of one dish cost. `discount` returns for a material row how much less a unit costs,
// thanks to what the staff knows.
template <class Discount>
std::int64_t cost(std::span<const Material> ingredients, Discount&& discount) {
    std::int64_t gold = 0;
    for (const auto& [row, number] : ingredients) gold += std::int64_t{row->cost - discount(*row)} * number;
    return gold > 0 ? gold : 0;
}

// How many chips it costs to open a dish slot, from 2 to 5. The first slot is free.
int chipsForSlot(const MenuRow& menu, int slot);

// Seconds a chef needs for one dish, with the speed bonus of the staff in percent.
int secondsToCook(const MenuRow& menu, int speedBonus, int atLeast);

// What a dish brings that is on sale in a friend's restaurant: the gold that can be expected, and the chips.
std::int64_t incomeAtFriends(int price, int grade);
int chipsAtFriends(int grade);

}  // namespace recipes
