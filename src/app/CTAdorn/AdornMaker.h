#pragma once

#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/CTAdornCenter.h"

// Creates what is on the map of a restaurant: the decorations, the ring around the selected one, the bare walls, and
// the marks on cells.
class AdornMaker : public CTAdornCenterModule {
public:
    AdornMaker();

    engine::Ref<AdornRing> ring() const override;
    engine::Ref<engine::Image> bareWall(int side) const override { return CTPropPath->CreateWallTile(side); }
    engine::Ref<engine::Image> natureMark() const override { return CTPropPath->CreateTileNature(); }
    engine::Ref<engine::Image> reachMark() const override { return CTPropPath->CreateFsGird(); }
};
