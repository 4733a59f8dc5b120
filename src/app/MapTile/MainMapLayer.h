#pragma once

#include "engine/scene/Node.h"

// The restaurant on its ground, under the camera. The main scene holds one.
class MainMapLayer : public engine::Node {
public:
    MainMapLayer();
};
