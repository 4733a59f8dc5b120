#pragma once

#include <string_view>

#include "engine/scene/Node.h"

// An ornament that moves, in an endless loop. Nothing while it has no such files: then its still picture shows.
engine::Ref<engine::Node> adornFigure(std::string_view kind, int folder, int model_id, std::string_view movement);
