#pragma once

#include "app/Shared.h"

// The grid of the restaurant. So far only its size is there.
class CTTileDataModule {
public:
    int Tile_M = 12, Tile_N = 12;
};
inline Shared<CTTileDataModule> CTTileData;
