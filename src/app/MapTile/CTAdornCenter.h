#pragma once

#include <functional>

#include "app/CTAdorn/AdornNode.h"
#include "app/Shared.h"

// Makes the decorations that stand on the map.
class CTAdornCenterModule {
public:
    CTAdornCenterModule();

    using Create = std::function<engine::Ref<AdornNode>(const AdornRecord&, int furniture_type)>;

    // The node registers itself with the grid or the walls, marks its cells and sets its depth; the caller adds it to
    // the map. Tests put their own here.
    Create create;

    // Nothing for a kind that is still to be built.
    engine::Ref<AdornNode> build(const AdornRecord& record, int furniture_type) const {
        return create ? create(record, furniture_type) : nullptr;
    }
};
inline Shared<CTAdornCenterModule> CTAdornCenter;
