#pragma once

namespace engine {
class Node;
}

// Puts a pet's living portrait in place of a layout's still picture: at its x, in its scale and facing its way, with
// the feet on the screen's lower edge. `edge` is where that runs for the picture's parent.
void showMascot(engine::Node& picture, int model, double edge);
