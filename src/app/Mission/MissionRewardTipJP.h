#pragma once

#include <deque>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"
#include "rules/Reward.h"

// In the Japan edition, a clerk hands over the rewards of missions, one after another. A reward that is new to the
// player gets its full screen instead.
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
