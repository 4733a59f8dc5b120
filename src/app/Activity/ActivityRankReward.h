#pragma once

#include <vector>

#include "app/Activity/ActivityPage.h"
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
    void setSelfRankData(int rank, std::int64_t score, int count);

    engine::Ref<QvCheckBoxGroup> tabs;
    std::vector<wire::RankPlayerData> rankDatas;
    int rankCount = 0;  // players on the board
};
