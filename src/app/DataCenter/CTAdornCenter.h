#pragma once

#include <functional>

#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/Shared.h"

namespace engine {
class Image;
}

// Makes what stands on the map, for the state of the room and for the map itself. AdornMaker fills it.
class CTAdornCenterModule {
public:
    virtual ~CTAdornCenterModule() = default;

    using Create = std::function<engine::Ref<AdornNode>(const AdornRecord&, int furniture_type)>;

    // The node registers itself with the grid or the walls, marks its cells and sets its depth; the caller adds it to
    // the map. Tests put their own here.
    Create create;

    // Nothing for a piece that has no figure, or whose place on the wall is not there.
    engine::Ref<AdornNode> build(const AdornRecord& record, int furniture_type) const {
        return create ? create(record, furniture_type) : nullptr;
    }

    virtual engine::Ref<AdornRing> ring() const = 0;
    virtual engine::Ref<engine::Image> bareWall(int side) const = 0;
    // The mark behind a cell's numbers, and the one on cells that a decoration reaches.
    virtual engine::Ref<engine::Image> natureMark() const = 0;
    virtual engine::Ref<engine::Image> reachMark() const = 0;
};
inline Shared<CTAdornCenterModule> CTAdornCenter;
