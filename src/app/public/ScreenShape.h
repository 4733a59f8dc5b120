#pragma once

#include <algorithm>

#include "engine/Geometry.h"

// Layouts are drawn for a long phone, whose screen is 1560 x 720. Other screens are higher and narrower, down to a
// tablet's 1200 x 900.
inline constexpr double phoneHeight = 720;

// Whether there is room for an extra line or picture.
inline bool isTablet(engine::Size screen) { return screen.height >= 860; }

// Returns how much room a long phone's camera takes from a side edge of the screen, near the middle of its height. The
// phone can be turned round, so on neither side is there anything to read or to tap.
inline double cameraRoom(engine::Size screen) {
    constexpr double longPhone = 1500, reach = 88;
    return screen.width < longPhone ? 0 : reach;
}
// Returns how far something must move inwards to clear the camera, if it is drawn `fromEdge` from the edge.
inline double awayFromCamera(engine::Size screen, double fromEdge) {
    return std::max(0.0, cameraRoom(screen) - fromEdge);
}
// Returns how far the main screen's columns of buttons must move inwards to clear the camera.
inline double columnsInwards(engine::Size screen) { return awayFromCamera(screen, 18); }

// Returns the scale of a window of this width, which grows on screens higher than a phone's. For windows that
// ScreenLayer doesn't centre itself.
inline double windowGrowth(engine::Size screen, double width) {
    constexpr double filled = 0.95;
    return std::max(1.0, std::min(screen.height / phoneHeight, filled * screen.width / width));
}
