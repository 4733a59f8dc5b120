#pragma once

#include "app/Shared.h"

namespace engine {
class Node;
}

// The speech bubble over the management button: says, one after another, what the restaurant would like the player to
// know. A tap on it leads there.
class CTButtonTalkModule {
public:
    // Makes the node the bubble. Before it enters the scene.
    void initTalkCell(engine::Node& node) const;
    // Looks for a decoration that can be raised, and says so.
    void CheckUpdataAdornForMap() const;
};
inline Shared<CTButtonTalkModule> CTButtonTalk;
