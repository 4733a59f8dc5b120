#pragma once

#include <algorithm>

#include "engine/Geometry.h"

// Layouts are drawn for a long phone, whose screen is 1560 x 720. Others are higher, down to a tablet's 1200 x 900.
inline constexpr double phoneHeight = 720;

// Whether there is room for a line or a picture more.
inline bool isTablet(engine::Size screen) { return screen.height >= 860; }

// A long phone's camera stands in the picture, beside the middle of its height, and reaches so far from the edge. The
// phone can be turned round: on neither side is anything there to read or to tap.
inline double cameraRoom(engine::Size screen) {
    constexpr double longPhone = 1500, reach = 88;
    return screen.width < longPhone ? 0 : reach;
}
// How far a thing moves inwards for it that is drawn so close to the edge.
inline double awayFromCamera(engine::Size screen, double fromEdge) {
    return std::max(0.0, cameraRoom(screen) - fromEdge);
}
// The main screen's columns of buttons do so.
inline double columnsInwards(engine::Size screen) { return awayFromCamera(screen, 18); }

// How much larger than on a phone a window of this width stands on a higher screen: for what ScreenLayer does not
// centre itself.
inline double windowGrowth(engine::Size screen, double width) {
    constexpr double filled = 0.95;
    return std::max(1.0, std::min(screen.height / phoneHeight, filled * screen.width / width));
}
