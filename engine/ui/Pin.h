#pragma once

#include "engine/Geometry.h"

namespace engine {

// How a node keeps its place when its parent gets another size: by its distance to one edge or to both (then it
// stretches), or by shares of the parent's size. Each axis has its own rule.
struct Pin {
    enum class Place { none, near, far, both, share };
    Place x = Place::none, y = Place::none;
    bool shareWidth = false, shareHeight = false;
    Vec2 position;  // as designed
    Size size, parent;
};

}  // namespace engine
