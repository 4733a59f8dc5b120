#pragma once

#include <functional>

namespace engine {
class Node;
}

// Like `onTap`, for a widget that only closes the window it is on. Since a tap on it agrees to nothing, Escape may tap
// it too. The buttons that a screen names in `closesOn` are such widgets.
void onWayOut(engine::Node& widget, std::function<void()> leave);
void markWayOut(engine::Node& widget, bool leaves = true);
bool isWayOut(const engine::Node& widget);

// Keeps the back key from closing any screen while this layer is in the scene. Several layers may hold the key.
//
// The rest of the back key's path: EscapeKey and GlobalHelper receive the desktop's and the phone's key, MyApp has the
// list of screens that it closes, and `onBackKey` of ScreenLayer.h adds a screen to that list.
void holdBackKey(engine::Node& layer);
