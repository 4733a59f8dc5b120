#pragma once

#include <cstdint>
#include <functional>

namespace engine {

// While they are set, now() and uptime() ask them in place of the device's clocks: for tests and pictures, which choose
// their own time. Without one of its own, uptime() asks the first.
inline std::function<std::int64_t()> standInClock, standInUptime;

}  // namespace engine
