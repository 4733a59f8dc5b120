#pragma once

#include <algorithm>

#include "engine/ui/Widget.h"

// A ring on the map shrinks with it. Buttons that a finger could hardly hit any more also take touches beside them.
inline void keepInReach(const engine::Node& ring) {
    constexpr double fingertip = 60;  // on the screen
    const double scale = ring.toWorld().a;
    for (const auto& part : ring.children()) {
        auto* button = dynamic_cast<engine::Widget*>(part.get());
        if (button && button->isTouchEnabled())
            button->fields.set("reach", std::max(0.0, (fingertip / scale - button->size().width) / 2));
    }
}
