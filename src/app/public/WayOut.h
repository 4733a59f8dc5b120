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

// The back key closes no screen while this layer, or any other that holds it, stands in the scene.
//
// The rest of its way: EscapeKey and GlobalHelper receive the desktop's and the phone's key, MyApp keeps the screens
// that it closes, and `onBackKey` of ScreenLayer.h puts a screen among them.
void holdBackKey(engine::Node& layer);
