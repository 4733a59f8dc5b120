#pragma once

#include "app/Menu/DevelopmentSelection.h"
#include "app/ScreenLayer.h"

// What lies over a new dish before it is saved.

// Saving it will raise the recipe's level.
class MenuLevelLayer : public ScreenLayer {
public:
    explicit MenuLevelLayer(const DishPreview& preview);
};

// It has a higher grade than any dish of its recipe before, and a higher price where guests have as much.
class NewRecordLayer : public ScreenLayer {
public:
    NewRecordLayer(int menu_id, chapters::Offer before, chapters::Offer now);
};

// What a recipe's level is good for.
class MenuLvHelpLayer : public ScreenLayer {
public:
    MenuLvHelpLayer();
};
