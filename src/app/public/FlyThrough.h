#pragma once

#include <optional>
#include <string>

#include "engine/Geometry.h"

namespace engine {
class Node;
}

// A plank with news comes in from below the screen, rests for some seconds and leaves over the top edge. While it rests
// it hangs below the purse and beside the mission, where it hides neither staff nor guests. `reach` is what its parts
// take up, seen from its origin. News of the same moment hang below each other; the same words again cover themselves.
void flyThrough(engine::Node& plank, engine::Rect reach, double rest, const std::string& words = "");

// For what flies in its own way, and hangs at least so far below the screen's upper edge: how far it does, so that it
// leaves what hangs there already to be read. The place is its own until it leaves.
double takePlace(engine::Node& plank, double highest, double height, const std::string& words = "");
void leavePlace(engine::Node& plank);
// Something is still to be read, and more of it may follow.
bool newsFlies();

// The note with the main mission, on the screen, while it shows: what moves there keeps off it.
std::optional<engine::Rect> missionNote();
