#pragma once

#include "engine/Geometry.h"

namespace engine {
class Node;
class PageView;
}  // namespace engine

// Adds a row of dots to `parent`, centred on `place`: one dot for each page, of which that of the current page is lit.
// A single page gets none.
void addPageDots(engine::Node& parent, engine::Vec2 place, engine::PageView& pages);
