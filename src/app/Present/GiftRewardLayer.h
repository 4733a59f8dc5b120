#pragma once

#include <vector>

#include "app/ScreenLayer.h"
#include "rules/Reward.h"

// Shows what was in the gifts that the player has opened: ten things at most.
class GiftRewardLayer : public ScreenLayer {
public:
    explicit GiftRewardLayer(const std::vector<Reward>& rewards);
};
