#pragma once

#include "app/LayoutMap.h"
#include "rules/Reward.h"

// Writes a reward's picture, name and count into the strip that announces it. False for what the tables don't know, and
// for what is drawn later.
bool fillRewardStrip(const LayoutMap& map, const Reward& reward);
