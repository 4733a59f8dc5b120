#pragma once

#include <chrono>

// Where a day of World::today lies in the calendar.

inline std::chrono::year_month_day dateOf(int day) { return std::chrono::sys_days(std::chrono::days(day)); }

// Counted on through the years.
inline int monthOf(int day) { return int(dateOf(day).year()) * 12 + int(unsigned(dateOf(day).month())); }

// From 1 to 366.
inline int dayOfYear(int day) {
    const std::chrono::sys_days newYear = dateOf(day).year() / 1 / 1;
    return day - int(newYear.time_since_epoch().count()) + 1;
}
