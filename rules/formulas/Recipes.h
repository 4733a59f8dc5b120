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
// As players read it: "c", "b", "a", "a+" ... "ex".
std::string_view gradeName(int grade);

inline constexpr int cuisinesEverywhere = 5;  // the further ones have a tab in Korea's book only

inline constexpr int slotCount = 5;         // dishes that are kept of one recipe
inline constexpr int longestDishName = 10;  // characters
inline constexpr int mostUnits = 3;         // of a seasoning

// What goes into a dish. Of a main material the player chooses only the quality.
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
    const MaterialGroupRow* suits;  // nothing: it neither helps nor harms
};

// Colour, smell, taste, quantity and shape.
using Attributes = std::array<int, 5>;
Attributes attributesOf(const MenuRow& menu);

// What a development makes of a recipe, before the player keeps it.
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
// `levels` is ConfigData->st_menu_lv. A development brings one point.
Progress afterGain(Progress now, int exp, std::span<const MenuLevelRow> levels);
// For a level bar: experience and what the level needs. The top level shows the full bar of the one below.
struct LevelBar {
    int exp, needed;
};
LevelBar levelBar(Progress now, std::span<const MenuLevelRow> levels);

// Gold for one dish. `discount` tells for a material row how much less a unit costs, thanks to what the staff knows.
template <class Discount>
std::int64_t cost(std::span<const Material> ingredients, Discount&& discount) {
    std::int64_t gold = 0;
    for (const auto& [row, number] : ingredients) gold += std::int64_t{row->cost - discount(*row)} * number;
    return gold > 0 ? gold : 0;
}

// Chips that open a dish slot of 2 to 5; the first is free.
int chipsForSlot(const MenuRow& menu, int slot);

// Seconds a chef needs for one dish, with the speed bonus of the staff in percent.
int secondsToCook(const MenuRow& menu, int speedBonus, int atLeast);

// A dish put on sale at a friend's: the gold that can be expected, and the chips that come with it.
std::int64_t incomeAtFriends(int price, int grade);
int chipsAtFriends(int grade);

}  // namespace recipes
