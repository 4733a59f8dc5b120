#pragma once

#include <compare>

// A cell of the restaurant's grid. m grows toward the lower right of the screen, n toward the lower left. The room is
// 1 to Tile_M by 1 to Tile_N; the walls stand on the lines around it.
struct TilePoint {
    int m = 0, n = 0;

    friend constexpr TilePoint operator+(TilePoint a, TilePoint b) { return {a.m + b.m, a.n + b.n}; }
    friend constexpr TilePoint operator-(TilePoint a, TilePoint b) { return {a.m - b.m, a.n - b.n}; }
    friend constexpr auto operator<=>(TilePoint, TilePoint) = default;
};
