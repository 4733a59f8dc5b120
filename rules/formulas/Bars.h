#pragma once

#include <algorithm>
#include <cstdint>

// How full a progress bar is, in whole percent. Where there is nothing left to reach (the top level), it is full.
inline int barPercent(std::int64_t reached, std::int64_t needed) {
    if (needed <= 0) return 100;
    return static_cast<int>(std::clamp<std::int64_t>(reached, 0, needed) * 100 / needed);
}
