#pragma once

#include <vector>

#include "app/DataCenter/MenuData.h"
#include "app/ScreenLayer.h"

// The judges' verdict on the dishes, and the player's new score and rank.
class SettleresaultLayer : public ScreenLayer {
public:
    explicit SettleresaultLayer(const std::vector<FoodData>& dishes);
};
