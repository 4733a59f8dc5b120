#pragma once

#include <algorithm>

#include "engine/Geometry.h"

// Layouts are drawn for a long phone, whose screen is 1560 x 720. Others are higher, down to a tablet's 1200 x 900.
inline constexpr double phoneHeight = 720;

// Whether there is room for a line or a picture more.
inline bool isTablet(engine::Size screen) { return screen.height >= 860; }

// How much larger than on a phone a window of this width stands on a higher screen: for what ScreenLayer does not
// centre itself.
inline double windowGrowth(engine::Size screen, double width) {
    constexpr double filled = 0.95;
    return std::max(1.0, std::min(screen.height / phoneHeight, filled * screen.width / width));
}
