#pragma once

#include <string>

#include "engine/Geometry.h"

namespace engine {
class Node;
class Widget;
}  // namespace engine

// While a finger rests on the widget, a bubble above it tells what it means. A screen shows one at a time.
void explainOnHold(engine::Node& screen, engine::Widget& widget, std::string text, double toTheRight = 0);
// The same with a bubble that the layout holds. For items there is `TipNodeHelper->registItemTip`.
void showWhileHeld(engine::Widget& widget, engine::Node& bubble);
