#pragma once

#include <vector>

#include "engine/scene/Node.h"

// People who pass by. Their ways are given in cells from the front corner of the block: m to the lower right, n to the
// lower left.
struct Walker {
    struct Cell {
        double m, n;
    };
    int model;
    std::vector<Cell> way;
    double begun;          // how much of the way lies behind it, 0 to 1
    bool strolls = false;  // rests at each corner
};

// On a ground whose origin is the front corner.
void addWalkers(engine::Node& ground, const std::vector<Walker>& walkers);
// Along both streets.
void addPassersBy(engine::Node& ground);
