#pragma once

#include <functional>
#include <string_view>

#include "engine/animation/Armature.h"

// Plays the effect once, takes it away and goes on; at once when it is missing.
void playAway(const engine::Ref<engine::Armature>& effect, std::string_view movement, std::function<void()> done = {});
