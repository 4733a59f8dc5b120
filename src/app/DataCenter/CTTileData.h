#pragma once

#include "app/Shared.h"

// The grid of the restaurant. So far only its size is there.
class CTTileDataModule {
public:
    int Tile_M = 12, Tile_N = 12;
    bool Hj_Look_Key = false, Ss_Look_Key = false;  // environment and comfort are written on the floor
};
inline Shared<CTTileDataModule> CTTileData;
