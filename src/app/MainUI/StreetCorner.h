#pragma once

#include "engine/scene/Node.h"

// The corner of two streets at which the restaurant stands, with people passing by.
class StreetCorner : public engine::Node {
public:
    StreetCorner();
};
