#pragma once

#include <functional>

#include "app/CTAdorn/AdornNode.h"
#include "app/Shared.h"

// Makes the decorations that stand on the map.
class CTAdornCenterModule {
public:
    // Nothing for a kind that is still to be built. The node registers itself with the grid or the walls, marks its
    // cells and sets its depth; the caller adds it to the map.
    std::function<engine::Ref<AdornNode>(const AdornRecord&, int furniture_type)> create =
        [](const AdornRecord&, int) -> engine::Ref<AdornNode> { return nullptr; };
};
inline Shared<CTAdornCenterModule> CTAdornCenter;
