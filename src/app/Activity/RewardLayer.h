#pragma once

#include <vector>

#include "rules/ActivityFile.h"

namespace engine {
class Node;
}

// What each band of ranks wins, listed in a scroll view: in the business contest, unless other bands are given.
class RewardLayer {
public:
    explicit RewardLayer(engine::Node& view);
    RewardLayer(engine::Node& view, std::vector<ActivityFile::RankBand> bands) : view(view), bands(std::move(bands)) {}

    // Fills the view, from the first band.
    void updateUI() const;

private:
    engine::Node& view;
    std::vector<ActivityFile::RankBand> bands;
};
