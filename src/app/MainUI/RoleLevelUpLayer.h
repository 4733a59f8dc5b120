#pragma once

#include "app/ScreenLayer.h"

// Tells the player that his level has risen. A tap beside it closes it.
class RoleLevelUpLayer : public ScreenLayer {
public:
    RoleLevelUpLayer(int last_level, int level);

    // Announces a rise above `RoleData->last_level` once the tutorial is over: several levels as one.
    static void check();
};
