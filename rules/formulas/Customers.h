#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "rules/Dice.h"
#include "rules/formulas/Tastes.h"
#include "rules/tables/RestaurantRows.h"

namespace customers {

// The state of a guest, as client and server send it to each other.
enum WireState : int { arrived, checkedOut, gone };

// Draws one of the rows, each with the same chance. Null if there are none.
template <class Row>
const Row* drawOne(std::span<const Row> rows, const Dice& dice) {
    return rows.empty() ? nullptr : &rows[dice(0, static_cast<std::int64_t>(rows.size()) - 1)];
}

// Draws a guest's name, each part of which may come from another row. `rows` is
// ConfigData->st_customer_name.find(model).
inline std::string drawName(std::span<const CustomerNameRow> rows, int model, const Dice& dice) {
    if (rows.empty()) return "未知ID" + std::to_string(model);
    std::string name;
    for (const auto part : {&CustomerNameRow::name1, &CustomerNameRow::name2, &CustomerNameRow::name3})
        if (const std::string& text = drawOne(rows, dice)->*part; text != "0") name += text;
    return name;
}

// What a comment is about. Each topic has its own outcomes, with these numbers in the column `comment_condition`.
enum Comment_Type : int {
    COMMENT_PAYING = 1,       // 2 cannot pay
    COMMENT_ENVIRONMENT = 2,  // 1 as wished, 2 not
    COMMENT_COMFORT = 3,      // 1 as wished, 2 not
    COMMENT_PRICE = 4,        // 1 too dear, 2 fair
    COMMENT_WAITING = 5,      // 1 in time, 2 too late
    COMMENT_TASTE = 6,        // see tasteComment
    COMMENT_VISIT = 7,        // the score of the visit, 0 to 10
};

// Returns the number of a guest's comment on the taste of his dish. It is about the first taste of which the dish has
// less or more than the chapter's guests like.
inline int tasteComment(const Tastes& dish, const ChapterRow& chapter) {
    static constexpr Tastes tooLittle = {9, 11, 15, 17, 19};
    static constexpr int justRight = 21;
    const auto ranges = tasteRanges(chapter);
    for (int taste = SOUR; taste < TASTE_COUNT; ++taste) {
        if (dish[taste] < ranges[taste].min) return tooLittle[taste];
        if (dish[taste] > ranges[taste].max) return tooLittle[taste] + 1;
    }
    return justRight;
}

// A dish on the restaurant's menu, and what each guest pays for it.
struct DishOnMenu {
    int menu_id = 0, gird_id = 0;
    int sale_gold = 0;
};

// What a guest orders: the dish that he has come for or, only if that is off the menu, any that he can pay. Null if
// he can't pay. The menu is sorted by recipe.
inline const DishOnMenu* orderOf(std::span<const DishOnMenu> menu, int id, const DishOnMenu& wanted,
                                 std::int64_t wallet) {
    std::vector<const DishOnMenu*> payable;
    for (const DishOnMenu& dish : menu) {
        const bool canPay = dish.sale_gold <= wallet;
        if (dish.menu_id == wanted.menu_id && dish.gird_id == wanted.gird_id) return canPay ? &dish : nullptr;
        if (canPay) payable.push_back(&dish);
    }
    return payable.empty() ? nullptr : payable[static_cast<std::size_t>(id) % payable.size()];
}

inline constexpr int largestTeam = 8;

// What a guest judges, in the order of the business report. The last five are the attributes of his dish.
enum Criterion : int { ENVIRONMENT, COMFORT, WAITING, COLOUR, INCENSE, FLAVOUR, QUANTITY, APPEARANCE, CRITERION_COUNT };

struct Verdict {
    std::array<bool, CRITERION_COUNT> met{};

    int vip_range() const { return static_cast<int>(std::ranges::count(met, true)); }
    // The score of the visit, from 0 to 10. Environment and comfort count twice.
    int gjs() const { return vip_range() + met[ENVIRONMENT] + met[COMFORT]; }
};
inline constexpr int bestScore = 10;

// The percentage of the parties that find the staff not charming enough.
inline int percentPutOff(double charm, int wanted) {
    return wanted > 0 && charm < wanted ? static_cast<int>(std::floor((wanted - charm) * 100 / wanted)) : 0;
}

// How many seconds a guest takes to eat or to pay: fewer with a gifted waiter or manager (`own`) in a gifted team
// (`all`).
inline int secondsOfService(int base, double own, double all, int speedBonus, int atLeast) {
    const double seconds = (base - own / 200 - std::pow(all, 0.1)) * (100 - speedBonus) / 100;
    return std::max(atLeast, static_cast<int>(std::ceil(seconds)));
}

// How many seconds people take from one cell to the next.
inline constexpr double baseStep = 0.5;
inline double guestStep(int speedBonus) { return std::max(baseStep * (100 - speedBonus) / 100, 0.25); }
inline double staffStep(int speedBonus) { return speedBonus > 100 ? baseStep : baseStep * (100 - speedBonus) / 100; }

}  // namespace customers
