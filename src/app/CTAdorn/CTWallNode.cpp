#include "app/CTAdorn/CTWallNode.h"

#include "app/CTAdorn/AdornControls.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"

using namespace engine;

CTWallNode::CTWallNode(const AdornRecord& record, int furniture_type) : CellAdorn(record, furniture_type) {
    CTWallData->Wall_info.push_back(this);
    fix = CTWallData->cell(Origin_Point)->fix;
    Wall_Image = CTPropPath->CreateWallTile(fix, prop_id, level);
    selectOnTap(*this, *Wall_Image);
    addChild(Wall_Image, 0);
    takeFirstPlace();
}

bool CTWallNode::isFree(TilePoint cell) const {
    const auto* wall = CTWallData->cell(cell);
    return wall && wall->index == 0 && !wall->door_index;
}

void CTWallNode::mark(TilePoint cell, bool taken) {
    if (auto* wall = CTWallData->cell(cell)) wall->index = taken;
}

// Puts the wallpaper in front of the bare wall, which it hides.
void CTWallNode::standOn(TilePoint cell) {
    const auto& wall = *CTWallData->cell(cell);
    const auto& tile = *CTTileData->cell(cell);
    constexpr Vec2 fromTile[] = {{40, 0}, {0, 0}, {36, 17}, {6, 17}};
    place = Vec2{tile.x, tile.y} + fromTile[wall.fix - 1];
    setZ(wall.z + 1);
    if (std::exchange(fix, wall.fix) != wall.fix) initImagePath();
    if (CTWallData->isFront(cell)) {
        setVisible(CTWallData->Down_Wall_See);
    } else {
        setVisible(true);
    }
    stopAllActions();
    setPosition(place);
}

void CTWallNode::lift(bool up) {
    if (!up) return;
    // New wallpaper is drawn over the wallpaper that hangs there, but behind windows. Dragged wallpaper may be the
    // older one, so it has to be raised, and may hide a window until it is moved on.
    if (OutLayer_Key != Drag::none) setZ(z() + 1);
    run(moveTo(liftTime, place + Vec2{0, liftHigh}));
}

void CTWallNode::leaveList() { CTWallData->removeWallNodeData(*this); }
Ref<Node> CTWallNode::createJudge() const { return CTPropPath->CreateWallJudge(); }

void CTWallNode::paintJudge(Node& judge, int color) const {
    const bool mirrored = fix == 1 || fix == 4;
    judge.setAnchor({mirrored ? 1.0 : 0.0, 0});
    judge.setScale(mirrored ? -1 : 1, 1);
    dynamic_cast<Image&>(judge).load(CTPropPath->JudgeWall(color));
}

void CTWallNode::MoveTouchEvent(const AdornMove& move) {
    if (move.cell && CTWallData->cell(*move.cell)) dragTo(*move.cell);
}

Vec2 CTWallNode::middle() const { return {CTWallData->WallSize.width / 2, CTWallData->WallSize.height / 2}; }
void CTWallNode::layEverywhere() { CTWallData->OneForAllWall(prop_id, this); }

void CTWallNode::initImagePath() {
    renewNature();
    Wall_Image->load(CTPropPath->WallTile(fix, prop_id, level));
}
