#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Recipes, ingredients and the restaurant menu. Not there yet.
class MenuDataModule {
public:
    void init() { notThereYet("recipes"); }
    bool unlockable = false;  // some recipe can be unlocked with what the player holds
    bool checkRedPoint() const { return unlockable; }
    bool isUnlockMenuPass(int /*menu_id*/) const { return false; }
};
inline Shared<MenuDataModule> MenuData;
