#include "app/CTAdorn/CTFloorNode.h"

#include <algorithm>
#include <cmath>

#include "app/CTAdorn/AdornControls.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/CTTileData.h"
#include "app/Define.h"

using namespace engine;

namespace {
constexpr std::int64_t touchZ = 9;

// Takes touches within the tile's rhombus: the corners of its rectangle belong to its neighbours.
class Rhombus : public Widget {
    bool hits(Vec2 point) const override {
        const Vec2 place = fromWorld(point);
        return std::abs(place.x / size().width - 0.5) + std::abs(place.y / size().height - 0.5) <= 0.5;
    }
};

}  // namespace

CTFloorNode::CTFloorNode(const AdornRecord& record, int furniture_type) : CellAdorn(record, furniture_type) {
    fix = 1;
    CTTileData->floor_info.push_front(this);
    Floor_Image = CTPropPath->CreateFloor(prop_id, level);
    Floor_Image->setTouchEnabled(false);
    addChild(Floor_Image, 0);

    const auto touch = make<Rhombus>();
    touch->setSize(CTTileData->TileSize);
    selectOnTap(*this, *touch);
    addChild(touch, touchZ);
    takeFirstPlace();
}

bool CTFloorNode::isFree(TilePoint place) const {
    const auto* cell = CTTileData->cell(place);
    return cell && cell->floor_index == 0;
}

void CTFloorNode::mark(TilePoint place, bool taken) {
    if (auto* cell = CTTileData->cell(place)) cell->floor_index = taken;
}

void CTFloorNode::standOn(TilePoint place) {
    const Size tile = CTTileData->TileSize;
    setPosition(CTTileData->TileMapPointChangeForTouch(place) - Vec2{tile.width / 2, tile.height / 2});
    setZ(1);
}

void CTFloorNode::lift(bool up) {
    Floor_Image->stopAllActions();
    Floor_Image->setPosition(0, 0);
    if (!up) return;
    setZ(TileMap_Zorde::Adorn_Erroy);
    Floor_Image->run(moveTo(liftTime, {0, liftHigh}));
}

void CTFloorNode::leaveList() { CTTileData->removeFloorData(*this); }

Ref<Node> CTFloorNode::createJudge() const {
    const auto judge = CTPropPath->CreateFloorTouch();
    judge->setTouchEnabled(false);
    return judge;
}

void CTFloorNode::paintJudge(Node& judge, int color) const {
    dynamic_cast<Image&>(judge).load(CTPropPath->JudgeTile(color));
}

void CTFloorNode::MoveTouchEvent(const AdornMove& move) {
    if (!move.cell) return;
    const TilePoint wanted = Origin_Point + *move.cell;
    dragTo({std::clamp(wanted.m, 1, CTTileData->Tile_M), std::clamp(wanted.n, 1, CTTileData->Tile_N)});
}

Vec2 CTFloorNode::middle() const { return {CTTileData->TileSize.width / 2, CTTileData->TileSize.height / 2}; }
void CTFloorNode::layEverywhere() { CTTileData->OneForAllTitle(prop_id, this); }

void CTFloorNode::initImagePath() {
    renewNature();
    Floor_Image->load(CTPropPath->floorPath(prop_id, level));
}
