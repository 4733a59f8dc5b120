#pragma once

#include "app/DataCenter/DyLeague.h"
#include "app/ScreenLayer.h"

// Shows the rewards that the league pays in the evening, by rank and by stars.
class LeagueRewardLayer : public ScreenLayer {
public:
    LeagueRewardLayer();

private:
    void showBands(DyLeagueModule::RewardKind kind);
};
