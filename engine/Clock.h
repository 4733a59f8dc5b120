#pragma once

#include <cstdint>
#include <functional>

namespace engine {

// Tests and screenshots set these functions to choose their own time. While they are set, now() and uptime() call them
// instead of reading the device's clocks. If only `standInClock` is set, uptime() uses it, too.
inline std::function<std::int64_t()> standInClock, standInUptime;

}  // namespace engine
