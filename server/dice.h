#pragma once

#include <ranges>

#include "server/world.h"

// Draws one of the choices, all with the same chance. There must be at least one.
template <class Choices>
const auto& drawOne(World& game, const Choices& choices) {
    return choices[game.random(0, int(std::size(choices)) - 1)];
}

// Draws one of the rows, each with a chance in proportion to its weight. Null if none has a weight.
template <class Rows, class Weight>
const std::ranges::range_value_t<Rows>* drawByWeight(World& game, const Rows& rows, Weight weight) {
    int all = 0;
    for (const auto& row : rows) all += weight(row);
    if (all <= 0) return nullptr;
    int drawn = game.random(1, all);
    for (const auto& row : rows) {
        if ((drawn -= weight(row)) <= 0) return &row;
    }
    return nullptr;
}
