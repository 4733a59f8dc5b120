#pragma once

#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/CTAdornCenter.h"

// Knows the class of each kind of decoration, and the pictures.
class AdornMaker : public CTAdornCenterModule {
public:
    AdornMaker();

    engine::Ref<AdornRing> ring() const override;
    engine::Ref<engine::Image> bareWall(int side) const override { return CTPropPath->CreateWallTile(side); }
    engine::Ref<engine::Image> natureMark() const override { return CTPropPath->CreateTileNature(); }
    engine::Ref<engine::Image> reachMark() const override { return CTPropPath->CreateFsGird(); }
};
