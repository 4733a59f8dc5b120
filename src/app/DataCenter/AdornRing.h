#pragma once

#include "engine/scene/Node.h"

class AdornNode;

// A ring of buttons on the map, around one figure or decoration.
class MapRing : public engine::Node {
public:
    // Closes the ring, and forgets what it stood around.
    virtual void Clean() = 0;
};

class AdornRing : public MapRing {
public:
    // Opens the ring around the decoration that TileMapListener has just selected.
    virtual void SetAdornCircle(AdornNode& node) = 0;
};
