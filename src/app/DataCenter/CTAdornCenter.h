#pragma once

#include <functional>

#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/Shared.h"

namespace engine {
class Image;
}

// Creates the decorations on the map, with their ring and their marks. AdornMaker implements it, so that the state of
// the room needn't include the classes of the decorations.
class CTAdornCenterModule {
public:
    virtual ~CTAdornCenterModule() = default;

    using Create = std::function<engine::Ref<AdornNode>(const AdornRecord&, int furniture_type)>;

    // Creates the node of a decoration. The node registers itself with the grid or the walls, marks its cells and sets
    // its depth; the caller adds it to the map. Tests replace this function.
    Create create;

    // Returns the node of a decoration. Null for one without a layout, or whose place on the wall doesn't exist.
    engine::Ref<AdornNode> build(const AdornRecord& record, int furniture_type) const {
        return create ? create(record, furniture_type) : nullptr;
    }

    virtual engine::Ref<AdornRing> ring() const = 0;
    virtual engine::Ref<engine::Image> bareWall(int side) const = 0;
    // The mark with a cell's environment and comfort, and the mark for cells that a decoration reaches.
    virtual engine::Ref<engine::Image> natureMark() const = 0;
    virtual engine::Ref<engine::Image> reachMark() const = 0;
};
inline Shared<CTAdornCenterModule> CTAdornCenter;
