#pragma once

#include "app/LayoutMap.h"
#include "rules/Reward.h"

// Writes a reward's picture, name and count into the strip that announces it. Returns false if there is nothing to
// show: for a reward that the tables don't know, and for a pool from which the server draws.
bool fillRewardStrip(const LayoutMap& map, const Reward& reward);
