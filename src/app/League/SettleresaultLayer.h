#pragma once

#include <vector>

#include "app/DataCenter/MenuData.h"
#include "app/ScreenLayer.h"

// What the judges made of the dishes, and where the player stands now.
class SettleresaultLayer : public ScreenLayer {
public:
    explicit SettleresaultLayer(const std::vector<FoodData>& dishes);
};
