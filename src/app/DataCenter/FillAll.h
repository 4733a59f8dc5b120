#pragma once

#include <vector>

#include "app/DataCenter/CTAdornData.h"

struct FillCell {
    TilePoint cell;
    int direction;
};

// Lays one floor tile or wallpaper on all these free cells: first the selected one, if it has no place yet, then copies
// for as long as the player has or may buy any.
void fillAll(const std::vector<FillCell>& free, int furniture_type, int prop_id, AdornNode* selected,
             const CTAdornDataModule::LimitText& limitText = {});
