#pragma once

#include <optional>

#include "engine/Geometry.h"

namespace engine {
class Node;
}

// A plank with news comes in from below the screen, rests for some seconds and leaves over the top edge. While it rests
// it hangs below the purse and beside the mission, where it hides neither staff nor guests. `reach` is what its parts
// take up, seen from its origin.
void flyThrough(engine::Node& plank, engine::Rect reach, double rest);

// The note with the main mission, on the screen, while it shows: what moves there keeps off it.
std::optional<engine::Rect> missionNote();
