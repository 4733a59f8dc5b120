#pragma once

#include "app/Activity/ActivityPage.h"
#include "app/Activity/RankLayer.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "league.pb.h"

// The business contest: its board with the player's own place, and what the ranks win.
class ActivityRankReward : public ActivityPage {
public:
    ActivityRankReward();

private:
    enum Tab { RANK = 1, REWARD };

    void takeBoard(const wire::SGetRankList& board);
    void showTab(int tab);
    void setSelfRankData(const RankLayer::SelfRank& own);

    engine::Ref<QvCheckBoxGroup> tabs;
    engine::Ref<RankLayer> ranks;  // null until the server has sent the board
    int rankCount = 0;             // players on the board
};
