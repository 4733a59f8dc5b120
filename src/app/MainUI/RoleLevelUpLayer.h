#pragma once

#include "app/ScreenLayer.h"

// Tells the player that his level has risen. A tap outside the window closes it.
class RoleLevelUpLayer : public ScreenLayer {
public:
    RoleLevelUpLayer(int last_level, int level);

    // Announces a rise above `RoleData->last_level` once the tutorial is over. Several new levels are announced as one.
    static void check();
};
