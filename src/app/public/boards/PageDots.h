#pragma once

#include "engine/Geometry.h"

namespace engine {
class Node;
class PageView;
}  // namespace engine

// A row of dots round a place of `parent`, one a page, of which the shown page's is lit. A single page gets none.
void addPageDots(engine::Node& parent, engine::Vec2 place, engine::PageView& pages);
