#include "rules/formulas/Recipes.h"

#include <cmath>
#include <numeric>

namespace recipes {
namespace {

struct Grade {
    int MenuRow::* price;
    int MenuRow::* score;
    std::string_view name;
};
constexpr std::array<Grade, gradeCount> grades = {{
    {&MenuRow::c_price, &MenuRow::c_score, "c"},
    {&MenuRow::b_price, &MenuRow::b_score, "b"},
    {&MenuRow::a_price, &MenuRow::a_score, "a"},
    {&MenuRow::s_price, &MenuRow::s_score, "a+"},
    {&MenuRow::ss_price, &MenuRow::ss_score, "s"},
    {&MenuRow::sss_price, &MenuRow::sss_score, "s+"},
    {&MenuRow::add7_price, &MenuRow::add7_score, "ss"},
    {&MenuRow::add8_price, &MenuRow::add8_score, "ss+"},
    {&MenuRow::add9_price, &MenuRow::add9_score, "sss"},
    {&MenuRow::add10_price, &MenuRow::add10_score, "sss+"},
    {&MenuRow::add11_price, &MenuRow::add11_score, "ex"},
}};

Attributes attributesOf(const MaterialRow& seasoning) {
    return {seasoning.color, seasoning.smell, seasoning.taste, seasoning.size, seasoning.model};
}

}  // namespace

int gradeOf(const MenuRow& menu, std::int64_t score) {
    int grade = gradeCount;
    while (grade > 0 && menu.*grades[grade - 1].score > score) --grade;
    return grade;
}

int lowestScore(const MenuRow& menu, int grade) { return menu.*grades.at(grade - 1).score; }
int priceOf(const MenuRow& menu, int grade) { return menu.*grades.at(grade - 1).price; }
std::string_view gradeName(int grade) { return grades.at(grade - 1).name; }

std::vector<Amount> mainMaterials(const MenuRow& menu) {
    std::vector<Amount> materials = {
        {menu.prop1, menu.prop1_num}, {menu.prop2, menu.prop2_num}, {menu.prop3, menu.prop3_num},
        {menu.prop4, menu.prop4_num}, {menu.prop5, menu.prop5_num}, {menu.prop6, menu.prop6_num},
        {menu.prop7, menu.prop7_num}, {menu.prop8, menu.prop8_num},
    };
    std::erase_if(materials, [](const Amount& material) { return material.id == 0; });
    return materials;
}

Attributes attributesOf(const MenuRow& menu) { return {menu.color, menu.smell, menu.taste, menu.quantity, menu.shape}; }

Dish develop(const MenuRow& menu, int level, std::span<const Material> materials, std::span<const Seasoning> seasonings,
             int tooMuch) {
    double qualityRate = 0;
    for (const auto& [row, number] : materials) qualityRate += 5.0 * (row->quality - 1) / 100 * number;

    Dish dish;
    dish.tastes = tastesOf(menu);
    const Attributes base = attributesOf(menu);
    const int levelBonus = std::max(level, 1) - 1;
    for (std::size_t i = 0; i < base.size(); ++i)
        dish.attributes[i] = base[i] + static_cast<int>(std::floor(base[i] * qualityRate)) + levelBonus;

    for (const auto& [row, number, suits] : seasonings) {
        const int factor = !suits ? 0 : number <= suits->threshold ? suits->match : tooMuch;
        const Attributes unit = attributesOf(*row);
        for (std::size_t i = 0; i < unit.size(); ++i) dish.attributes[i] += unit[i] * factor * number;
        const Tastes taste = tastesOf(*row);
        for (std::size_t i = 0; i < taste.size(); ++i) dish.tastes[i] += taste[i] * number;
    }

    // A recipe's grade A begins at the sum of its attributes, so the score is the sum of the dish's.
    dish.score = std::accumulate(dish.attributes.begin(), dish.attributes.end(), 0);
    dish.grade = gradeOf(menu, dish.score);
    return dish;
}

Progress afterGain(Progress now, int exp, std::span<const MenuLevelRow> levels) {
    const int top = static_cast<int>(levels.size());
    const auto needed = [&] { return levels[std::max(now.level, 1) - 1].menu_exp; };
    for (now.exp += exp; now.level < top && now.exp >= needed(); ++now.level) now.exp -= needed();
    return now.level < top ? now : Progress{top, 0};
}

LevelBar levelBar(Progress now, std::span<const MenuLevelRow> levels) {
    const int top = static_cast<int>(levels.size());
    if (now.level >= top) return {levels[top - 2].menu_exp, levels[top - 2].menu_exp};
    return {now.exp, levels[std::max(now.level, 1) - 1].menu_exp};
}

int chipsForSlot(const MenuRow& menu, int slot) {
    const std::array costs = {0, menu.chip_cost1, menu.chip_cost2, menu.chip_cost3, menu.chip_cost4};
    return costs.at(slot - 1);
}

int secondsToCook(const MenuRow& menu, int speedBonus, int atLeast) {
    const int hundredths = menu.menu_info * (100 - speedBonus);
    return std::max(atLeast, hundredths > 0 ? (hundredths + 99) / 100 : 0);
}

std::int64_t incomeAtFriends(int price, int grade) {
    static constexpr std::array dishes = {60, 60, 60, 120, 240, 360, 500, 720, 1000, 1000, 1000};
    return std::int64_t{price} * dishes.at(grade - 1);
}

int chipsAtFriends(int grade) { return grade >= 9 ? 3 : grade >= 7 ? 2 : 1; }

}  // namespace recipes
