#pragma once

#include "app/ScreenLayer.h"

// The market for ingredients and seasonings: the street and the top bar round its stall, the MarketLayer.
class MarketScene : public ScreenLayer {
public:
    MarketScene();
};
