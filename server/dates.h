#pragma once

#include <chrono>
#include <cstdint>

// Whether something that lasts until `end` is over. It can't last longer than `longest`. If more than that is left, it
// began while the server's clock was ahead, and counts as over too.
constexpr bool isOver(std::int64_t end, std::int64_t now, std::int64_t longest) {
    return end <= now || end > now + longest;
}

// Calendar dates. `day` is the number of days since 1970, as in World::today.

inline std::chrono::year_month_day dateOf(int day) { return std::chrono::sys_days(std::chrono::days(day)); }

// A number that rises by 1 each month. It doesn't start again at 1 in a new year.
inline int monthOf(int day) { return int(dateOf(day).year()) * 12 + int(unsigned(dateOf(day).month())); }

// From 1 to 366.
inline int dayOfYear(int day) {
    const std::chrono::sys_days newYear = dateOf(day).year() / 1 / 1;
    return day - int(newYear.time_since_epoch().count()) + 1;
}
