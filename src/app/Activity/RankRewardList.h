#pragma once

#include <vector>

#include "rules/ActivityFile.h"

namespace engine {
class Node;
}

// What each band of ranks wins, in a scroll view: of the business contest, and of a chapter contest in the ranking.
void showRankRewards(engine::Node& view, const std::vector<ActivityFile::RankBand>& bands);
