#pragma once

#include <cstdint>
#include <functional>

namespace engine {

// While it is set, now() asks it in place of the device's clock: for tests and pictures, which choose their own time.
inline std::function<std::int64_t()> standInClock;

}  // namespace engine
