#pragma once

#include <functional>

#include "app/DataCenter/MenuData.h"
#include "app/ScreenLayer.h"

// Lets the player choose which of his dishes from one recipe goes into a slot of the league.
class AddFoodNode : public ScreenLayer {
public:
    AddFoodNode(int menu_id, std::function<void(const FoodData&)> addFoodCallback);

private:
    void showCard(const LayoutMap& card, const FoodData& dish);
    void choose(const FoodData& dish);

    const std::function<void(const FoodData&)> addFoodCallback;
};
