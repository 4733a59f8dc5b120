#pragma once

#include "engine/scene/Node.h"

// The restaurant and the ground around it, which MainMapListener pans and zooms. A part of the main scene.
class MainMapLayer : public engine::Node {
public:
    MainMapLayer();
};
