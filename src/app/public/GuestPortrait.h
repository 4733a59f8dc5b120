#pragma once

#include <optional>

#include "engine/animation/Skeleton.h"

// Of the head icons, only the faces of pets and of their skins have a figure.
bool hasPortrait(int icon);

// A guest as large as life, turned to the right. Once he has given his score, his face tells it.
engine::Ref<engine::Skeleton> guestPortrait(int model, std::optional<int> score, double scale);
