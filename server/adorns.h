#pragma once

#include <vector>

#include "rules/Ids.h"
#include "server/save.pb.h"

struct Visit;

// Adds a new piece to the warehouse.
wire::AdornData& newAdorn(save::Player& player, int config_id);
// Puts it into the room; refused where there is none.
void placeAdorn(const Visit& visit, wire::AdornData& adorn, int m, int n, int direction);
// Gives owned pieces their places, in the room or in the warehouse.
std::vector<const wire::AdornData*> arrangeAdorns(Visit& visit,
                                                  const google::protobuf::RepeatedPtrField<wire::AdornData>& wanted);
