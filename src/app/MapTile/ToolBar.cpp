#include "app/MapTile/ToolBar.h"

#include <algorithm>

#include "engine/scene/Loop.h"

using namespace engine;

void hangToolBar(const LayoutMap& ring, double below, double margin) {
    const double half = ring["Image_bar"].size().width / 2;
    const double left = ring.root->fromWorld({margin, 0}).x + half;
    const double right = ring.root->fromWorld({Loop::current()->screenSize().width - margin, 0}).x - half;
    placeToolBar(ring, {std::max(left, std::min(0.0, right)), -below});
}

void placeToolBar(const LayoutMap& ring, Vec2 place) {
    constexpr double corner = 52;  // of the bar: no place for its tip
    const double side = ring["Image_bar"].size().width / 2 - corner;
    ring["Node_bar"].setPosition(place);
    Node& tip = ring["Image_tip"];
    tip.setPosition(std::clamp(-place.x, -side, side), tip.position().y);
}
