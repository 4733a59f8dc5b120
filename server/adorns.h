#pragma once

#include "rules/Ids.h"
#include "server/save.pb.h"

struct Visit;

// Adds a new piece to the warehouse.
wire::AdornData& newAdorn(save::Player& player, int config_id);
// Puts it into the room; refused where there is none.
void placeAdorn(const Visit& visit, wire::AdornData& adorn, int m, int n, int direction);
