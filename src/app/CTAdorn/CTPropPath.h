#pragma once

#include <string>

#include "app/Shared.h"
#include "engine/ui/Image.h"

// The pictures of decorations. So far only the bare walls and the marks on cells.
class CTPropPathModule {
public:
    // A piece of the bare wall on this side of the room.
    engine::Ref<engine::Image> CreateWallTile(int side) const;
    // The mark behind a cell's numbers, and the one on cells that a decoration reaches.
    engine::Ref<engine::Image> CreateTileNature() const;
    engine::Ref<engine::Image> CreateFsGird() const;
};
inline Shared<CTPropPathModule> CTPropPath;
