#pragma once

#include <string_view>

#include "engine/scene/Node.h"

// Creates the animation of an ornament, in an endless loop. Returns null if the ornament has none: then its still
// picture shows.
engine::Ref<engine::Node> adornFigure(std::string_view kind, int folder, int model_id, std::string_view movement);
