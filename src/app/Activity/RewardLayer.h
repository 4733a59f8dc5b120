#pragma once

#include <vector>

#include "rules/ActivityFile.h"

namespace engine {
class Node;
}

// What each band of ranks wins, listed in a scroll view.
class RewardLayer {
public:
    // In the business contest.
    explicit RewardLayer(engine::Node& view);
    // In a chapter contest, which writes "1~1위" too.
    RewardLayer(engine::Node& view, std::vector<ActivityFile::RankBand> bands, bool namesSingleRanks = false)
        : view(view), bands(std::move(bands)), namesSingleRanks(namesSingleRanks) {}

    // Fills the view, from the first band.
    void updateUI() const;

private:
    engine::Node& view;
    std::vector<ActivityFile::RankBand> bands;
    bool namesSingleRanks;
};
