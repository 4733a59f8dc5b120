#include "app/MapTile/ToolBar.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "app/DataCenter/CTTileData.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {
constexpr double corner = 52;        // of the bar: the thing may stand over its tail as far from the end
constexpr double planters = 30;      // before the room
constexpr double tailCorner = 68;    // for the tail itself
constexpr double longestTail = 1.5;  // of its picture
constexpr double leaning = 40;       // degrees that it turns at most
constexpr double coverCost = 16;     // a pixel over the room or the doormat is as bad as so many away from the thing
constexpr Rect doormat{92, 10, 152, 76};  // on the map, from the room's front corner
}  // namespace

void hangToolBar(const LayoutMap& ring, double below, double margin) {
    const double half = ring["Image_bar"].size().width / 2;
    const double left = ring.root->fromWorld({margin, 0}).x + half;
    const double right = ring.root->fromWorld({Loop::current()->screenSize().width - margin, 0}).x - half;
    placeToolBar(ring, {std::max(left, std::min(0.0, right)), -below}, below);
}

void placeToolBar(const LayoutMap& ring, Vec2 place, double foot) {
    const double side = ring["Image_bar"].size().width / 2 - tailCorner;
    ring["Node_bar"].setPosition(place);
    Node& tip = ring["Image_tip"];
    tip.setPosition(std::clamp(-place.x, -side, side), tip.position().y);
    const Vec2 way = Vec2{0, -foot} - place - tip.position();
    const double lean = std::atan2(way.x, way.y) * 180 / std::numbers::pi, length = way.length() / tip.size().height;
    tip.setVisible(std::abs(lean) <= leaning && length <= longestTail);
    tip.setScale(1, length);
    tip.setRotation(lean);
}

Vec2 placeBeforeRoom(Vec2 thing, Vec2 ahead, double half, const BarRoom& free) {
    const Size tile = CTTileData->TileSize;
    const double slope = tile.height / tile.width, tipReach = half - corner;
    const Vec2 front = CTTileData->TileMapPointChangeForTouch({CTTileData->Tile_M, CTTileData->Tile_N});
    const auto onScreen = [&](Vec2 fromCorner) {
        return CTTileData->TileMapUI->toWorld(front - Vec2{0, tile.height / 2} + fromCorner) + ahead;
    };
    const Vec2 tip = onScreen({0, -planters});
    const Vec2 matStart = onScreen({doormat.x, doormat.y}), matEnd = onScreen({doormat.right(), doormat.y});
    const double outside = half + std::max(0.0, free.lowest - tip.y) / slope;
    thing += ahead;
    Vec2 best;
    double least = std::numeric_limits<double>::max();
    for (const double wanted : {thing.x, thing.x - tipReach, thing.x + tipReach, tip.x - outside, tip.x + outside}) {
        const double x = std::clamp(wanted, free.left + half, std::max(free.left, free.right - 2 * half) + half);
        double clear = tip.y + std::max(0.0, std::abs(x - tip.x) - half) * slope;
        if (x - half < matEnd.x && x + half > matStart.x) clear = std::min(clear, matStart.y);
        const double y = std::max(clear, free.lowest);
        const double away = std::max(0.0, std::abs(thing.x - x) - tipReach) + std::abs(thing.y - y);
        const double cost = away + coverCost * (y - clear);
        if (cost < least - 1) best = {x, y}, least = cost;
    }
    return best;
}
