#pragma once

namespace engine {
class Node;
}

// The page of the ranking that shows the prizes for the places in the chapter event.
namespace CTAssignChapterRankRewardLayer {

// Fills the page, at once or when the event's file has come. False while no such event runs.
bool initRankUI(engine::Node& EPTrewardUI);

}  // namespace CTAssignChapterRankRewardLayer
