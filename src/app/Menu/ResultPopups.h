#pragma once

#include "app/Menu/DevelopmentSelection.h"
#include "app/ScreenLayer.h"

// Popups over a new dish, before it is saved.

// Announces that saving the dish will raise the recipe's level.
class MenuLevelLayer : public ScreenLayer {
public:
    explicit MenuLevelLayer(const DishPreview& preview);
};

// Announces that the dish has a higher grade than any before it of the same recipe, and a higher price if guests can
// pay it.
class NewRecordLayer : public ScreenLayer {
public:
    NewRecordLayer(int menu_id, chapters::Offer before, chapters::Offer now);
};

// Explains what a recipe's level is good for.
class MenuLvHelpLayer : public ScreenLayer {
public:
    MenuLvHelpLayer();
};
