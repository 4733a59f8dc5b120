#include "app/MapTile/TileMapListener.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/MapTile/MainMapListener.h"
#include "engine/scene/Loop.h"
#include "rules/formulas/Tutorial.h"

using namespace engine;

namespace {

constexpr int touchOrder = -3;         // ahead of the decorations
constexpr double frontWallHigh = 170;  // as far as touches go
constexpr double brushStep = 10;       // on the map; a piece of wall is 40 wide
constexpr double tremble = 5;          // of a finger that rests

bool isBrush(const AdornNode& node) {
    return CTAdornData->Brush_ON_OFF && (node.type_id == FURNITURE_FLOOR || node.type_id == FURNITURE_WALLPAPER);
}

bool hangsOnWall(const AdornNode& node) {
    return node.type_id == FURNITURE_WALLPAPER || node.type_id == FURNITURE_WALL_ORNAMENT;
}

}  // namespace

void TileMapListenerModule::initOnHomeScene(const LayoutMap& container) {
    Node_center = &container["Node_center"];
    mapBg = &container["Image_1"];
}

void TileMapListenerModule::initOnTileLayer(Node& layer) {
    mapLayer = &layer;
    removeEventListen();
    TouchListener listener;
    listener.began = [this](const Touch&) { return Touch_Key; };
    listener.moved = [this](const Touch& touch) { moved(touch); };
    listener.ended = [this](const Touch& touch) { ended(touch); };
    lis = Loop::current()->dispatcher.listen(touchOrder, std::move(listener));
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
    // Along both edges of the map, from its top corner.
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

bool TileMapListenerModule::ringIsOpen() const { return CTTileData->CircleNode && CTTileData->CircleNode->isVisible(); }

void TileMapListenerModule::addNodeTouch(AdornNode& node) {
    if (RoleData->player_info.guide < tutorial::firstStepsDone || finger || selected) return;
    const auto& ring = CTTileData->CircleNode;
    if (ring) ring->setVisible(false);
    if (MainMapListener->getMoveKey()) return;
    selected = &node;
    if (ring) ring->SetAdornCircle(node);
    node.showJudgeLayer();
}

// ---- dragging ----

// The first finger that moves drags, unless the ring knows of one that has hold of the piece.
void TileMapListenerModule::moved(const Touch& touch) {
    if (!finger && (touch.position - touch.start).length() >= tremble) return drag(touch);
    if (finger == touch.finger) dragTo(touch.position);
}

void TileMapListenerModule::drag(const Touch& touch) {
    finger = touch.finger;
    draggedTo = touch.start;
    anchor = *TouchPointChangeForTileMap(touch.start).cell;
    if (selected && CTTileData->CircleNode) {
        const Vec2 middle = selected->parent()->toWorld(selected->position() + selected->middle());
        overFinger = middle.y - CTTileData->CircleNode->worldPosition().y;
    }
    dragTo(touch.position);
}

// The brush passes every cell on its way, however far the finger has come since the last frame.
void TileMapListenerModule::dragTo(Vec2 point) {
    if (ringIsOpen() || !selected) return;
    const Vec2 from = std::exchange(draggedTo, point);
    const int steps = isBrush(*selected) ? static_cast<int>((toMap(point) - toMap(from)).length() / brushStep) : 0;
    for (int step = 1; step < steps; ++step) moveSelection(from + (point - from) * (static_cast<double>(step) / steps));
    moveSelection(point);
}

void TileMapListenerModule::moveSelection(Vec2 point) {
    if (hangsOnWall(*selected))
        return selected->MoveTouchEvent(TouchPointChangeForWallPos(point + Vec2{0, overFinger}));
    AdornMove move = TouchPointChangeForTileMap(point);
    *move.cell = *move.cell - anchor;
    selected->MoveTouchEvent(move);
}

void TileMapListenerModule::ended(const Touch& touch) {
    if (finger != touch.finger) return;
    finger.reset();
    if (!ringIsOpen() && selected) selected->EndTouchEvent();
}

// ---- the listener ----

void TileMapListenerModule::setTouchListenerOnMain(bool on) { CTAdornData->isArranging = on; }
bool TileMapListenerModule::getTouchListenerOnMain() const { return CTAdornData->isArranging; }

void TileMapListenerModule::pauseEventListener() {
    if (lis) lis->enabled = false;
}

void TileMapListenerModule::resumeEventListener() {
    if (lis) lis->enabled = true;
}

void TileMapListenerModule::removeEventListen() {
    if (lis) Loop::current()->dispatcher.remove(lis);
    lis = nullptr;
    finger.reset();
}
