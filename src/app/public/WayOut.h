#pragma once

#include <functional>

namespace engine {
class Node;
}

// `onTap` for a widget that leaves what it stands on and agrees to nothing, so that Escape may tap it too. The buttons
// that a screen names in `closesOn` are such.
void onWayOut(engine::Node& widget, std::function<void()> leave);
void markWayOut(engine::Node& widget, bool leaves = true);
bool isWayOut(const engine::Node& widget);
