#pragma once

#include <deque>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"
#include "rules/Reward.h"

// In Japan the rewards of a mission are handed over by a clerk, one after another. What is new to the player gets its
// full screen instead.
class MissionRewardTipModule {
public:
    MissionRewardTipModule();
    void addToShow(const Reward& reward);

private:
    void checkArray();
    bool show(const Reward& reward);

    std::deque<Reward> rewards_array;
    bool is_show = false;
    Listening listening;
};
inline Shared<MissionRewardTipModule> MissionRewardTip;
