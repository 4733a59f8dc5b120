#pragma once

#include "app/Shared.h"

namespace engine {
class Node;
}

// The speech bubble over the management button. It tells the player what needs his attention in the restaurant, one
// thing after another. A tap on the bubble leads there.
class CTButtonTalkModule {
public:
    // Turns the node into the bubble. Call this before the node enters the scene.
    void initTalkCell(engine::Node& node) const;
    // If a decoration can be upgraded, has the bubble say so.
    void CheckUpdataAdornForMap() const;
};
inline Shared<CTButtonTalkModule> CTButtonTalk;
