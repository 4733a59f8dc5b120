#include "app/DataCenter/CTWallData.h"

#include <algorithm>

#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/FillAll.h"
#include "app/Define.h"

using namespace engine;

namespace {

constexpr int doorFromCorner = 3;

void clear(std::vector<Ref<AdornNode>>& nodes) {
    for (const auto& node : std::exchange(nodes, {})) node->removeFromParent();
}

void forget(std::vector<Ref<AdornNode>>& nodes, AdornNode& node) {
    const auto found = std::find(nodes.begin(), nodes.end(), &node);
    if (found != nodes.end()) nodes.erase(found);
}

}  // namespace

WallCellData* CTWallDataModule::cell(TilePoint cell) {
    const auto found = WallMapData.find(cell);
    return found == WallMapData.end() ? nullptr : &found->second;
}

bool CTWallDataModule::isFront(TilePoint cell) const {
    return cell.m == CTTileData->Tile_M + 1 || cell.n == CTTileData->Tile_N + 1;
}

// Pieces of wall with the same depth are drawn in the order in which they are built here.
void CTWallDataModule::initWall() {
    CleanWallData();
    const int columns = CTTileData->Tile_M, rows = CTTileData->Tile_N;
    for (int n = 1; n <= rows; ++n) build(1, {0, n});
    for (int m = 1; m <= columns; ++m) build(2, {m, 0});
    for (int m = columns; m >= 1; --m) build(3, {m, rows + 1});
    for (int n = rows; n >= 1; --n) build(4, {columns + 1, n});
    initDoorData();
}

void CTWallDataModule::build(int side, TilePoint place) {
    const TileCellData* tile = CTTileData->cell(place);
    if (!tile || !CTTileData->TileMapUI) return;
    const Size size = CTTileData->TileSize;
    WallCellData wall{.x = tile->x, .y = tile->y, .fix = side};
    if (side <= 2) {
        wall.x += side == 1 ? 34 : 0;
        wall.y -= 1;
        wall.z = side == 1 ? place.n - CTTileData->Tile_N - 1 : place.m - CTTileData->Tile_M - 1;
    } else {
        wall.x += side == 3 ? size.width / 2 - 4 : 0;
        wall.y += size.height / 2 - 4;
        wall.z = TileMap_Zorde::Down_wall + (side == 3 ? place.m : place.n);
    }
    const auto picture = CTAdornCenter->bareWall(side);
    picture->setPosition(wall.x, wall.y);
    CTTileData->TileMapUI->addChild(picture, wall.z);
    wall.wallUI = picture;
    WallMapData.insert_or_assign(place, std::move(wall));
}

void CTWallDataModule::CleanWallData() {
    for (const auto& [place, wall] : WallMapData) {
        if (wall.wallUI) wall.wallUI->removeFromParent();
    }
    WallMapData.clear();
    clear(Wall_info);
    clear(Wall_Prop_info);
}

void CTWallDataModule::CleanAllMapWall() {
    clear(Wall_info);
    clear(Wall_Prop_info);
    for (auto& [place, wall] : WallMapData) {
        wall.index = wall.prop_index = 0;
        wall.door_index.reset();
    }
    initDoorData();
}

TilePoint CTWallDataModule::setDoorPosForMe() const {
    return {CTTileData->Tile_M + 1, CTTileData->Tile_N - doorFromCorner};
}

void CTWallDataModule::initDoorData() {
    Door_Point = setDoorPosForMe();
    WallCellData* wall = cell(Door_Point);
    if (!wall) return;
    wall->index = wall->prop_index = 1;
    wall->door_index = 0;
    if (wall->wallUI) wall->wallUI->setVisible(false);
    if (lintel) lintel->removeFromParent();
    lintel = make<Image>("UI/decoration/wall/walldown/lintel.png");
    lintel->setAnchor({0, 0});
    lintel->setPosition(wall->x, wall->y);
    lintel->setVisible(Down_Wall_See);
    CTTileData->TileMapUI->addChild(lintel, wall->z);
}

void CTWallDataModule::SetDownWallLook(bool shown) {
    for (const auto& [place, wall] : WallMapData) {
        if (isFront(place) && wall.wallUI) wall.wallUI->setVisible(shown && !wall.door_index);
    }
    if (lintel) lintel->setVisible(shown);
    for (const auto* nodes : {&Wall_info, &Wall_Prop_info}) {
        for (const auto& node : *nodes) {
            if (isFront(node->Origin_Point)) node->setVisible(shown);
        }
    }
    CTTileData->raiseNumbers();
}

void CTWallDataModule::keepFrontWalls() {
    if (!keptWalls) keptWalls = Down_Wall_See;
}

void CTWallDataModule::showFrontWalls() {
    keepFrontWalls();
    SetDownWallLook(Down_Wall_See = true);
}

void CTWallDataModule::restoreFrontWalls() {
    if (keptWalls) SetDownWallLook(Down_Wall_See = *std::exchange(keptWalls, std::nullopt));
}

void CTWallDataModule::toggleFrontWalls() {
    keptWalls.reset();
    SetDownWallLook(Down_Wall_See = !Down_Wall_See);
}

AdornNode* CTWallDataModule::getWallNode(TilePoint place) const {
    const auto found =
        std::find_if(Wall_info.begin(), Wall_info.end(), [&](const auto& node) { return node->Origin_Point == place; });
    return found == Wall_info.end() ? nullptr : found->get();
}

void CTWallDataModule::removeWallNodeData(AdornNode& wallpaper) { forget(Wall_info, wallpaper); }
void CTWallDataModule::removeWallPropData(AdornNode& ornament) { forget(Wall_Prop_info, ornament); }

void CTWallDataModule::OneForAllWall(int prop_id, AdornNode* selected) {
    std::vector<FillCell> bare;
    for (const auto& [place, wall] : WallMapData) {
        if (wall.index == 0 && !wall.door_index) bare.push_back({place, wall.fix});
    }
    fillAll(bare, FURNITURE_WALLPAPER, prop_id, selected);
}
