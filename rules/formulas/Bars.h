#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

// How full a progress bar is, in percent. Where there is nothing left to reach (the top level), it is full.
inline double barPercent(std::int64_t reached, std::int64_t needed) {
    if (needed <= 0) return 100;
    return 100 * static_cast<double>(std::clamp<std::int64_t>(reached, 0, needed)) / static_cast<double>(needed);
}

// How full the bar of a taste from 0 to 10 is. Any other value fills it.
inline int tasteBarPercent(int taste) {
    constexpr int percent[] = {0, 9, 19, 30, 40, 51, 60, 73, 81, 93, 100};
    return taste >= 0 && taste < std::ssize(percent) ? percent[taste] : 100;
}
