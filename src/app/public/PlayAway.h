#pragma once

#include <functional>
#include <string_view>

#include "engine/animation/Armature.h"

// Plays the effect once, takes it away and goes on; at once when it is missing.
void playAway(const engine::Ref<engine::Armature>& effect, std::string_view movement, std::function<void()> done = {});
// The same for an effect of TX/ whose movement has its name, at a place in `parent`.
void playAway(const std::string& name, engine::Node& parent, engine::Vec2 place, std::function<void()> done = {});
// For an effect that stays to be played again: it shows for one pass.
void playAndHide(engine::Armature& effect, std::string_view movement);
