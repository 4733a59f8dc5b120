#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Recipes, ingredients and the restaurant menu. Not there yet.
class MenuDataModule {
public:
    void init() { notThereYet("recipes"); }
};
inline Shared<MenuDataModule> MenuData;
