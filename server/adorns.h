#pragma once

#include <vector>

#include "rules/Ids.h"
#include "rules/formulas/Decorations.h"
#include "server/save.pb.h"

struct Visit;

// Adds a new piece to the warehouse.
wire::AdornData& newAdorn(save::Player& player, int config_id);

struct Placement {
    int config_id, m, n, direction;
};
// A new piece that stands in the room.
void put(save::Player& player, const Placement& place);
// Covers the floor and the two back walls.
void lineRoom(save::Player& player, int floor, int wallpaper);

// Puts a piece where the player wants it; refused outside of the room.
void placeAdorn(const Visit& visit, wire::AdornData& adorn, int m, int n, int direction);
// Gives owned pieces their places, in the room or in the warehouse.
std::vector<const wire::AdornData*> arrangeAdorns(Visit& visit,
                                                  const google::protobuf::RepeatedPtrField<wire::AdornData>& wanted);
// The room grows by a row of cells on its two front sides, and what hangs on the walls there moves out with them.
void growRoom(save::Player& player);
// The cells that a piece covers there.
decorations::Cells cellsOf(const FurnitureRow& row, int m, int n, int direction);
