#pragma once

#include <algorithm>
#include <array>

// The five tastes that are judged, in the order in which they are shown and compared. Bitterness is not judged.
enum Taste : int { SOUR, SWEET, SPICY, SALTY, FRESH, TASTE_COUNT };
using Tastes = std::array<int, TASTE_COUNT>;

inline constexpr int highestTaste = 10;  // what displays can show

// How strong a chapter's guests or a league's judges like a taste: from `min` to `max`, both included. `add` is the
// bonus for it.
struct TasteRange {
    int min = 0, max = 0;
    int add = 0;  // percent

    bool holds(int taste) const { return taste >= min && taste <= max; }
};

// The ranges that a chapter or a league theme asks for.
template <class Row>
std::array<TasteRange, TASTE_COUNT> tasteRanges(const Row& row) {
    return {{{row.sour_min, row.sour_max, row.sour_add},
             {row.sweet_min, row.sweet_max, row.sweet_add},
             {row.spicy_min, row.spicy_max, row.spicy_add},
             {row.sault_min, row.sault_max, row.sault_add},
             {row.fresh_min, row.fresh_max, row.fresh_add}}};
}

// The tastes of a recipe, or what a unit of a seasoning adds to them.
template <class Row>
Tastes tastesOf(const Row& row) {
    return {row.sour, row.sweet, row.spicy, row.sault, row.fresh};
}
