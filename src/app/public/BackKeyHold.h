#pragma once

namespace engine {
class Node;
}

// The back key closes no screen while this layer, or any other that holds it, stands in the scene.
void holdBackKey(engine::Node& layer);
