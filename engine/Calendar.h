#pragma once

#include <cstdint>

namespace engine {

// A date and time of day. Fields may lie outside their range when a date is turned into a time: day 0 is the last day
// of the month before, hour 24 the midnight after.
struct Date {
    int year = 1970, month = 1, day = 1;
    int hour = 0, min = 0, sec = 0;
    // Set by localDate() and utcDate(), ignored by localTime() and utcTime().
    int weekday = 0;    // 0 Sunday to 6 Saturday
    int dayOfYear = 0;  // from 1
};

// Times are whole seconds since the start of 1970, UTC.
std::int64_t now();
// Returns the seconds since some fixed moment, for measuring. Nobody can set this clock, and it goes on while the
// device sleeps.
std::int64_t uptime();
Date localDate(std::int64_t time);
std::int64_t localTime(const Date& date);
// Like localDate() and localTime(), but in UTC. For the date in another time zone, add that zone's offset to the time
// first.
Date utcDate(std::int64_t time);
std::int64_t utcTime(const Date& date);

}  // namespace engine
