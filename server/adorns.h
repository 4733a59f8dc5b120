#pragma once

#include "server/save.pb.h"

// A decoration's state: it stands in the restaurant or lies in the warehouse.
enum AdornState { PLACED = 1, STORED };

// Adds a new piece to the warehouse.
wire::AdornData& newAdorn(save::Player& player, int config_id);
