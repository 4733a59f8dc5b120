#pragma once

#include <chrono>
#include <cstdint>

// Whether what lasts until then is over. The server's clock may have stood ahead when it began: so is what would last
// longer than it ever does.
constexpr bool isOver(std::int64_t end, std::int64_t now, std::int64_t longest) {
    return end <= now || end > now + longest;
}

// Where a day of World::today lies in the calendar.

inline std::chrono::year_month_day dateOf(int day) { return std::chrono::sys_days(std::chrono::days(day)); }

// Counted on through the years.
inline int monthOf(int day) { return int(dateOf(day).year()) * 12 + int(unsigned(dateOf(day).month())); }

// From 1 to 366.
inline int dayOfYear(int day) {
    const std::chrono::sys_days newYear = dateOf(day).year() / 1 / 1;
    return day - int(newYear.time_since_epoch().count()) + 1;
}
