#pragma once

#include "app/ScreenLayer.h"

// Celebrates the restaurant's new level.
class ResLevelUpLayer : public ScreenLayer {
public:
    explicit ResLevelUpLayer(int level);
    // Announces the celebration. It replaces that of a lower level, open or still waiting.
    static void announce(int level);
};
