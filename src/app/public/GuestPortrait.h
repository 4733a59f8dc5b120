#pragma once

#include <optional>

#include "engine/animation/Skeleton.h"

// A guest as large as life, turned to the right. Once he has given his score, his face tells it.
engine::Ref<engine::Skeleton> guestPortrait(int model, std::optional<int> score, double scale);
