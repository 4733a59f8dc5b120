#pragma once

#include "app/LayoutMap.h"

// A ring's buttons stand in Node_bar, whose tip (Image_tip) points up at what is chosen. This hangs the bar so far
// below the ring's middle, and slides it sideways to keep `margin` from both sides of the screen.
void hangToolBar(const LayoutMap& ring, double below, double margin);
// Or it stands at a point of the ring.
void placeToolBar(const LayoutMap& ring, engine::Vec2 place);
