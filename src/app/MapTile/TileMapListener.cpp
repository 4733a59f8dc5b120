#include "app/MapTile/TileMapListener.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/RoleData.h"
#include "app/MapTile/MainMapListener.h"
#include "engine/Log.h"
#include "rules/formulas/Tutorial.h"

using namespace engine;

namespace {
constexpr double frontWallHigh = 170;  // touches up to this height hit a front wall
}

void TileMapListenerModule::initOnHomeScene(const LayoutMap& container) {
    Node_center = &container["Node_center"];
    mapBg = &container["Image_1"];
}

// ---- cells and points ----

Vec2 TileMapListenerModule::TileMapPointChangeForTouch(TilePoint cell) const {
    return CTTileData->TileMapPointChangeForTouch(cell);
}

Vec2 TileMapListenerModule::toMap(Vec2 screen) const {
    if (!Node_center || !mapBg || !mapLayer) return screen;
    const double zoom = std::round(Node_center->scale().x * 100) / 100;
    const Size ground = mapBg->size();
    const Vec2 corner = mapBg->position() - Vec2{ground.width / 2, ground.height / 2};
    return (screen - Node_center->position()) * (1 / zoom) - corner - mapLayer->position();
}

AdornMove TileMapListenerModule::TouchPointChangeForTileMap(Vec2 point) const {
    const Vec2 place = toMap(point);
    const Size tile = CTTileData->TileSize;
    // How far the place is from the map's top corner, in tiles. The sum and the difference of `down` and `across` are
    // the cell's numbers along the map's edges.
    const double across = (place.x - CTTileData->MapSize.width * tile.width / 2) / tile.width;
    const double down = (CTTileData->MapSize.height * tile.height - place.y) / tile.height;
    return {TilePoint{static_cast<int>(down + across), static_cast<int>(down - across)}, place};
}

AdornMove TileMapListenerModule::TouchPointChangeForWallPos(Vec2 point) const {
    const Vec2 place = toMap(point);
    const Size tile = CTTileData->TileSize;
    const double piece = tile.width / 2, slope = tile.height / tile.width;
    const int columns = CTTileData->Tile_M, rows = CTTileData->Tile_N;
    const Vec2 top{CTTileData->MapSize.width * piece, (CTTileData->MapSize.height - 1) * tile.height};
    const Vec2 front = top + Vec2{(columns - rows) * piece, -(columns + rows) * tile.height / 2};

    if (CTWallData->Down_Wall_See) {
        const double away = std::abs(place.x - front.x);
        const int pieces = static_cast<int>(std::ceil(away / piece));
        if (place.y <= front.y + frontWallHigh + slope * away) {
            if (place.x < front.x) return {TilePoint{std::clamp(1 + columns - pieces, 1, columns), rows + 1}, place};
            return {TilePoint{columns + 1, std::clamp(1 + rows - pieces, 1, rows)}, place};
        }
    }
    const double away = std::abs(place.x - top.x);
    if (place.y < top.y - slope * away) return {std::nullopt, place};  // on the floor
    const int pieces = static_cast<int>(std::ceil(away / piece));
    if (place.x > top.x) return {TilePoint{std::clamp(pieces, 1, columns), 0}, place};
    return {TilePoint{0, std::clamp(pieces, 1, rows)}, place};
}

// ---- selection ----

void TileMapListenerModule::addNodeTouch(AdornNode& node) {
    if (RoleData->player_info.guide < tutorial::firstStepsDone || selected || MainMapListener->getMoveKey()) return;
    if (!node.isRunning()) return log("no ring for decoration {}: it has left the map", node.prop_id);
    selected = &node;
    if (const auto& ring = CTTileData->CircleNode) ring->SetAdornCircle(node);
    node.showJudgeLayer();
}

// ---- switches ----

void TileMapListenerModule::setTouchListenerOnMain(bool on) { CTAdornData->isArranging = on; }
bool TileMapListenerModule::getTouchListenerOnMain() const { return CTAdornData->isArranging; }
