#pragma once

#include <chrono>

// How long a test waits for a socket or another process. It only ends a wait that would never end by itself: no
// machine is that slow.
inline constexpr std::chrono::minutes patience{15};
