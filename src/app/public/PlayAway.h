#pragma once

#include <functional>
#include <string_view>

#include "engine/animation/Armature.h"

// Plays the effect once, removes it and calls `done`. If the effect or its movement is missing, calls `done` at once.
void playAway(const engine::Ref<engine::Armature>& effect, std::string_view movement, std::function<void()> done = {});
// Plays an effect from TX/ once at `place` in `parent`, removes it and calls `done`. Its movement must be named like
// the effect.
void playAway(const std::string& name, engine::Node& parent, engine::Vec2 place, std::function<void()> done = {});
// Shows the effect while it plays once, and then hides it, so that it can be played again later.
void playAndHide(engine::Armature& effect, std::string_view movement);
