#pragma once

#include "engine/scene/Node.h"

// People who pass by along both streets, on a ground whose origin is the front corner of the block.
void addPassersBy(engine::Node& ground);
