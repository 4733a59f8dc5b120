#pragma once

#include "app/ScreenLayer.h"

// Celebrates that the restaurant has grown.
class ResLevelUpLayer : public ScreenLayer {
public:
    explicit ResLevelUpLayer(int level);
    // In place of a smaller size that is still being celebrated.
    static void announce(int level);
};
