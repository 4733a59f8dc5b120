#pragma once

#include <span>
#include <string>

#include "rules/Dice.h"
#include "rules/tables/Indexes.h"
#include "rules/tables/PlayerRows.h"

namespace player {

inline constexpr int longestName = 8;     // characters
inline constexpr int newNamePrice = 100;  // pink diamonds
inline constexpr int helpReward = 10;     // blue diamonds, for reading the help of a screen
inline constexpr int firstRoom = 6;       // cells a side, without the walls

// The room's side grows by a cell with every restaurant level.
constexpr int roomAt(int restaurantLevel) { return firstRoom + restaurantLevel - 1; }

// A name for a new restaurant. Each part may come from another row.
inline std::string drawName(const tables::RowArray<PlayerNameRow>& parts, const Dice& dice) {
    std::string name;
    for (const auto part : {&PlayerNameRow::name1, &PlayerNameRow::name2, &PlayerNameRow::name3})
        if (const auto* row = parts.find(dice(1, static_cast<std::int64_t>(parts.size())))) name += row->*part;
    return name;
}

}  // namespace player
