#pragma once

#include "league.pb.h"

namespace engine {
class Node;
}

// Puts the first three of a board on the steps of RankUI/Node_podium; a step that nobody has earned stays empty.
void showPodium(engine::Node& podium, const wire::SGetRankList& list);
