#pragma once

#include <string_view>

#include "engine/Log.h"

// Says in the log that the game was asked for something that is still to be built.
inline void notThereYet(std::string_view what) { engine::log("not there yet: {}", what); }
