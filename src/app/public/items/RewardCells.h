#pragma once

#include <vector>

#include "app/LayoutMap.h"
#include "rules/Reward.h"

// Fills one item cell of a layout. Holding a finger on it shows the item's tip. Dishes and decorations have frames of
// their own, unless `itemFrame` asks for the frame of all other rewards.
void showReward(engine::Node& cell, const Reward& reward, bool itemFrame = false);

// Shows a prize in a ranking. Its number has no thousands separators, not even in the Japan edition.
void showPrize(engine::Node& cell, const Reward& prize);

struct RewardRowShape {
    double scale = 1;   // of a cell, which is 81 units wide
    double gap = 8;     // between two cells
    double widest = 0;  // a longer row shrinks to this; 0 = no limit
    bool centered = false;
};
// Shows a row of item cells that begins at the node's origin, or is centred on it. It replaces the row before.
void showRewards(engine::Node& place, const std::vector<Reward>& rewards, const RewardRowShape& shape = {});
