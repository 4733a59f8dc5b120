#pragma once

namespace engine {
class Node;
}

// A plank with news comes in from below the screen, rests for some seconds and leaves over the top edge. While it rests
// it hangs below the bar with the purse, where it hides neither staff nor guests. `x` is where its origin stays.
void flyThrough(engine::Node& plank, double x, double height, double rest);
