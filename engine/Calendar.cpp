#include "engine/Calendar.h"

#include <chrono>
#include <ctime>

#include "engine/Clock.h"

namespace engine {

namespace {

Date fromParts(const std::tm& parts) {
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
            parts.tm_min,         parts.tm_sec,     parts.tm_wday, parts.tm_yday + 1};
}

std::tm toParts(const Date& date) {
    std::tm parts{};
    parts.tm_year = date.year - 1900;
    parts.tm_mon = date.month - 1;
    parts.tm_mday = date.day;
    parts.tm_hour = date.hour;
    parts.tm_min = date.min;
    parts.tm_sec = date.sec;
    parts.tm_isdst = -1;  // lets mktime() find out whether summer time applies
    return parts;
}

}  // namespace

std::int64_t now() {
    if (standInClock) return standInClock();
    return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

std::int64_t uptime() {
    if (standInUptime) return standInUptime();
    if (standInClock) return standInClock();
#ifdef CLOCK_BOOTTIME
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec;
#else
    return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
#endif
}

Date localDate(std::int64_t time) {
    const std::time_t seconds = time;
    std::tm parts{};
    localtime_r(&seconds, &parts);
    return fromParts(parts);
}

std::int64_t localTime(const Date& date) {
    std::tm parts = toParts(date);
    return std::mktime(&parts);
}

Date utcDate(std::int64_t time) {
    const std::time_t seconds = time;
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    return fromParts(parts);
}

std::int64_t utcTime(const Date& date) {
    std::tm parts = toParts(date);
    return timegm(&parts);
}

}  // namespace engine
