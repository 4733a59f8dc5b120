#pragma once

#include <string>
#include <vector>

#include "app/ScreenLayer.h"
#include "rules/Reward.h"

// Names a reward and shows what it holds, until the player confirms.
class RewardAlert : public ScreenLayer {
public:
    RewardAlert(const std::vector<Reward>& rewards, const std::string& name = "", const std::string& msg = "");
};
