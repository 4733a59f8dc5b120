#pragma once

#include <string>
#include <vector>

#include "engine/animation/Armature.h"

// A place on the floor, in cells: m counts to the lower right, n to the lower left, both from the back corner.
struct Cell {
    double m = 0, n = 0;
};

// A restaurant seen from above. What stands nearer hides what stands behind it, wherever it walks.
class Room : public engine::Node {
public:
    static constexpr int size = 10;  // cells along each wall

    Room();

    static engine::Vec2 pointOf(Cell cell);
    // Puts a thing on the floor, or `height` units above it; `nearer` brings it in front of its neighbours, in cells.
    void put(const engine::Ref<engine::Node>& thing, Cell cell, double height = 0, double nearer = 0);
    // A picture of UI/decoration. `foot` is its point that stands on the cell, from its upper left corner.
    engine::Node& furnish(const std::string& picture, Cell cell, engine::Vec2 foot, double nearer = 0);
    // A figure by the name of its model, e.g. PET_6001.
    engine::Armature& invite(const std::string& model, Cell cell);

private:
    engine::Ref<engine::Node> lay(const std::string& picture, Cell cell, engine::Vec2 anchor, std::int64_t z);
    void layGround();
    void raiseWalls();
};

// Goes from cell to cell and turns where the way does. `movement` is "walk", or "serve" with a tray.
engine::Action walk(engine::Armature& figure, const std::vector<Cell>& way, const std::string& movement = "walk");
