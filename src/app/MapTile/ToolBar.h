#pragma once

#include "app/LayoutMap.h"

// A ring's buttons stand in Node_bar, whose tail (Image_tip) points up to what is chosen. This hangs the bar so far
// below the ring's middle, and slides it sideways to keep `margin` from both sides of the screen.
void hangToolBar(const LayoutMap& ring, double below, double margin);
// Or it stands at a point of the ring, and its tail points so far below the middle.
void placeToolBar(const LayoutMap& ring, engine::Vec2 place, double foot);

// Where a bar fits on the screen: its sides, and the lowest place of its tip.
struct BarRoom {
    double left, right, lowest;
};
// On the screen: before the room, where a bar of this half width covers nobody's place nor the mat, and there as near
// as can be to the thing that it is for. `ahead` is how far the map has still to go.
engine::Vec2 placeBeforeRoom(engine::Vec2 thing, engine::Vec2 ahead, double half, const BarRoom& free);
