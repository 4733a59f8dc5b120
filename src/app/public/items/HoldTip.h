#pragma once

#include <string>

#include "engine/Geometry.h"

namespace engine {
class Node;
class Widget;
}  // namespace engine

// While a finger rests on the widget, shows a bubble above it that explains it. A screen shows one bubble at a time.
void explainOnHold(engine::Node& screen, engine::Widget& widget, std::string text, double toTheRight = 0);
// While a finger rests on the widget, shows `bubble`, which the layout contains. For items there is
// `TipNodeHelper->registItemTip`.
void showWhileHeld(engine::Widget& widget, engine::Node& bubble);
