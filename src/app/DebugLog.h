#pragma once

#include "engine/Log.h"
#include "engine/Platform.h"

// Logs a message that reports no fault. The console shows it only with DEBUG=1 or more.
void debugLog(std::string_view pattern, const auto&... values) {
    if (engine::platform.global("DEBUG").integer() > 0) engine::log(pattern, values...);
}
