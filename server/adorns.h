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
// Adds a new piece, placed in the room.
void put(save::Player& player, const Placement& place);
// Covers the floor and the two back walls.
void lineRoom(save::Player& player, int floor, int wallpaper);

// Puts a piece where the player wants it. Refuses places outside the room.
void placeAdorn(const Visit& visit, wire::AdornData& adorn, int m, int n, int direction);
// Moves the player's own pieces to the `wanted` places, in the room or in the warehouse. Returns these pieces.
std::vector<const wire::AdornData*> arrangeAdorns(Visit& visit,
                                                  const google::protobuf::RepeatedPtrField<wire::AdornData>& wanted);
// Enlarges the room by a row of cells on each of its two front sides. Pieces that hang on the walls there move with
// them.
void growRoom(save::Player& player);
// The cells that a piece covers at this place, turned in this direction.
decorations::Cells cellsOf(const FurnitureRow& row, int m, int n, int direction);
