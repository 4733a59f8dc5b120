#include "app/Rank/CTAssignChapterRankRewardLayer.h"

#include "app/NotThereYet.h"

bool CTAssignChapterRankRewardLayer::initRankUI(engine::Node&) {
    notThereYet("the chapter event");
    return false;
}
