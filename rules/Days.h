#pragma once

#include <cstdint>

inline constexpr std::int64_t secondsAnHour = 3600, secondsADay = 24 * secondsAnHour;

// Days and weeks are counted from 1 January 1970, on the clock of the edition.
namespace days {

// `shifted` is a time to which the zone's offset has been added.
constexpr int dayOf(std::int64_t shifted) { return static_cast<int>(shifted / secondsADay); }
// Weeks begin on Monday, which is weekday 0. Day 0 was a Thursday.
constexpr int weekOf(int day) { return (day + 3) / 7; }
constexpr int weekdayOf(int day) { return (day + 3) % 7; }

inline constexpr int marketHour = 4;  // when the market has new goods

}  // namespace days
