#pragma once

#include "app/ScreenLayer.h"

// Tells the player that his level has risen. A tap beside it closes it.
class RoleLevelUpLayer : public ScreenLayer {
public:
    RoleLevelUpLayer(int last_level, int level);

    // From now on every rise is announced, once the tutorial is over and nothing else is open: several levels as one.
    static void watch(engine::Node& mainScene);
};
