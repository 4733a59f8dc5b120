#pragma once

#include "app/ScreenLayer.h"

// The market for ingredients and seasonings: a street with a stall (MarketLayer), and the top bar.
class MarketScene : public ScreenLayer {
public:
    MarketScene();
};
