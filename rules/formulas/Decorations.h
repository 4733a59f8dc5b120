#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "rules/Ids.h"
#include "rules/tables/RestaurantRows.h"

namespace decorations {

// The levels of one decoration: ConfigData->st_res_furniture_level.find(furniture_id).
using Levels = std::span<const FurnitureLevelRow>;

// A level above the highest counts as the highest.
inline const FurnitureLevelRow* levelRow(Levels levels, int level) {
    if (levels.empty()) return nullptr;
    if (level >= levels.back().furniture_lvl) return &levels.back();
    for (const auto& row : levels)
        if (row.furniture_lvl == level) return &row;
    return nullptr;
}

struct Upgrade {
    int prop_id;
    std::int64_t price;
    int restaurantLevel;
};
// What it takes to upgrade this many copies of a decoration from `level` to the next. Nothing at the highest level.
inline std::optional<Upgrade> upgrade(Levels levels, int level, int copies) {
    for (const auto& row : levels)
        if (row.furniture_lvl == level + 1)
            return Upgrade{row.prop_id, std::int64_t{row.prop_num} * copies, row.use_lvl};
    return std::nullopt;
}

// Whether the player may own this many copies of a decoration. Placed and stored copies count, and while he shops, also
// those in the cart.
inline bool mayOwn(const FurnitureRow& row, std::int64_t copies) { return copies <= row.max_num; }

// What a decoration gives its surroundings.
enum Attribute_Type : int { ENVIRONMENT = 1, COMFORT = 2 };
struct Attribute {
    int kind, value, range;
    // Whether the attribute changes the cells that it reaches. Other kinds are only shown with their value.
    bool radiates() const { return kind == ENVIRONMENT || kind == COMFORT; }
};
inline std::array<Attribute, 3> attributesOf(const FurnitureLevelRow& row) {
    return {{{row.attribute1, row.attribute1_value, row.attribute1_range},
             {row.attribute2, row.attribute2_value, row.attribute2_range},
             {row.attribute3, row.attribute3_value, row.attribute3_range}}};
}
// How many cells away the decoration still has an effect; 0 = only on its own cells.
inline int reachOf(const FurnitureLevelRow& row) {
    int reach = 0;
    for (const Attribute& gift : attributesOf(row)) {
        if (gift.radiates()) reach = std::max(reach, gift.range);
    }
    return reach;
}

// A block of cells: its first one, and how many along m and n.
struct Cells {
    int m = 1, n = 1, wide = 1, deep = 1;
};
// Calls visit(m, n) for every floor cell that an attribute reaches: with range 0 the decoration's own cells, otherwise
// those up to that far away, without its own.
template <class Visit>
void eachReachedCell(const Cells& own, int range, const Cells& floor, Visit&& visit) {
    const int lastM = std::min(own.m + own.wide - 1 + range, floor.m + floor.wide - 1);
    const int lastN = std::min(own.n + own.deep - 1 + range, floor.n + floor.deep - 1);
    for (int m = std::max(own.m - range, floor.m); m <= lastM; ++m)
        for (int n = std::max(own.n - range, floor.n); n <= lastN; ++n) {
            const bool isOwn = m >= own.m && m < own.m + own.wide && n >= own.n && n < own.n + own.deep;
            if (isOwn == (range == 0)) visit(m, n);
        }
}

// How many seats the table has that is meant for a party of this size. If there is no such table, the party takes a
// larger one.
inline int seatsForTeam(int people) { return people > 4 ? 8 : people > 2 ? 4 : people; }
// Dishes that a stove of size 1, 2 or 3 has room for.
inline int stovePlaces(int size) { return 3 * size - 2; }

// Whether a decoration has a shape that can be drawn and used. This is checked only for what stands on the floor.
inline bool hasKnownShape(const FurnitureRow& row) {
    struct Shape {
        int size, shorter, longer;  // size: seats of a table, or how large a stove is
        bool operator==(const Shape&) const = default;
    };
    const auto isAmong = [&](int size, std::initializer_list<Shape> shapes) {
        const auto [shorter, longer] = std::minmax(row.furniture_wide, row.furniture_long);
        return std::ranges::count(shapes, Shape{size, shorter, longer}) > 0;
    };
    switch (row.furniture_type) {
        case FURNITURE_TABLE:
            return isAmong(row.table_num, {{1, 1, 2}, {2, 1, 4}, {4, 2, 4}, {8, 4, 4}});
        case FURNITURE_STOVE:
            return isAmong(row.table_num, {{1, 1, 3}, {2, 2, 3}, {3, 3, 3}});
        case FURNITURE_CHECKOUT:
            return isAmong(0, {{0, 2, 2}});
        case FURNITURE_FLOOR_ORNAMENT:
            return isAmong(0, {{0, 1, 1},
                               {0, 1, 2},
                               {0, 1, 3},
                               {0, 2, 2},
                               {0, 2, 3},
                               {0, 3, 3},
                               {0, 3, 4},
                               {0, 3, 5},
                               {0, 4, 4},
                               {0, 5, 5}});
        default:
            return true;
    }
}

// Which of a floor ornament's pictures shows it in a direction of 1 to 4 (0, 90, 180 and 270 degrees).
struct OrnamentPicture {
    int number = 1;
    bool mirrored = false;
};
inline OrnamentPicture ornamentPicture(const FurnitureRow& row, int direction) {
    const bool oneCell = row.furniture_wide == 1 && row.furniture_long == 1;
    const bool turnedAside = direction == 2 || direction == 4;
    if (row.pic_num <= 1) return {1, row.pic_num == 1 && oneCell && row.direct != 1 && turnedAside};
    if (row.pic_num <= 3) return {(oneCell ? turnedAside : direction > 2) ? 2 : 1};
    if (direction > row.direct && direction > 2) return {direction - 2};
    return {direction};
}
// Whether an animated ornament shows its back. It has one only if it has more than two facings.
inline bool showsBack(const FurnitureRow& row, int direction) { return row.direct > 2 && direction > 2; }

// The restaurant level that opens a slot of the staff (&RestaurantLevelRow::employee_max) or of the menu (menu_max);
// 0 for a slot that never opens.
inline int levelOpeningSlot(std::span<const RestaurantLevelRow> levels, int RestaurantLevelRow::* slots, int slot) {
    for (const auto& row : levels)
        if (row.*slots >= slot) return row.res_level;
    return 0;
}

}  // namespace decorations
