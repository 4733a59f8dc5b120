#pragma once

#include <algorithm>

#include "engine/Geometry.h"

// How much larger than on a long phone a window of this width stands on a higher screen: for what ScreenLayer does not
// centre itself.
inline double windowGrowth(engine::Size screen, double width) {
    constexpr double phoneHeight = 720, filled = 0.95;
    return std::max(1.0, std::min(screen.height / phoneHeight, filled * screen.width / width));
}
