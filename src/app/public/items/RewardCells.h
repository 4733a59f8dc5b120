#pragma once

#include <vector>

#include "app/LayoutMap.h"
#include "rules/Reward.h"

// Fills one item cell of a layout; a finger that is held on it gets the tip. Dishes and decorations have frames of
// their own, unless `itemFrame` asks for that of all other rewards.
void showReward(engine::Node& cell, const Reward& reward, bool itemFrame = false);

// What a place in a ranking wins: its number has no marks between the thousands, in Japan neither.
void showPrize(engine::Node& cell, const Reward& prize);

struct RewardRowShape {
    double scale = 1;   // of a cell, which is 81 units wide
    double gap = 8;     // between two cells
    double widest = 0;  // a longer row shrinks to this; 0 = no limit
    bool centered = false;
};
// A row of item cells that begins at the node's origin, or has its middle there. It takes the place of the row before.
void showRewards(engine::Node& place, const std::vector<Reward>& rewards, const RewardRowShape& shape = {});
