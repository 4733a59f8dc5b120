#pragma once

#include <vector>

#include "rules/ActivityFile.h"

namespace engine {
class Node;
}

// Lists in a scroll view what each band of ranks wins.
class RewardLayer {
public:
    // For the business contest.
    explicit RewardLayer(engine::Node& view);
    // For a chapter contest, which writes even a single rank as a range: "1~1위".
    RewardLayer(engine::Node& view, std::vector<ActivityFile::RankBand> bands, bool namesSingleRanks = false)
        : view(view), bands(std::move(bands)), namesSingleRanks(namesSingleRanks) {}

    // Fills the view, from the first band.
    void updateUI() const;

private:
    engine::Node& view;
    std::vector<ActivityFile::RankBand> bands;
    bool namesSingleRanks;
};
