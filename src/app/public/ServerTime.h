#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "app/Shared.h"
#include "engine/Calendar.h"
#include "engine/scene/Scheduler.h"

// The game server's clock, and the work that each new day brings.
//
// Every time that the server sends is plain Unix time: compare it with getTime(). Only calendar days and wall-clock
// labels are read in the server's zone; for them a time is shifted with getTimeZoneDelta() and called `shifted` here.
class ServerTimeModule {
public:
    using Seconds = std::int64_t;

    ServerTimeModule();
    ~ServerTimeModule();
    ServerTimeModule(const ServerTimeModule&) = delete;
    ServerTimeModule& operator=(const ServerTimeModule&) = delete;

    // From the login on the device's clock doesn't matter, which may be set right meanwhile.
    void setTime(Seconds tm) { offset = tm - engine::uptime(); }
    Seconds getTime() const { return timeAt(offset); }
    Seconds getTimeZoneDelta() const { return zone; }
    Seconds shiftedNow() const { return getTime() + zone; }

    engine::Date getDate() const { return engine::utcDate(shiftedNow()); }
    int hourOfNow() const { return getDate().hour; }
    int mouthOfYear() const { return getDate().month; }
    int dayOfToday() const { return dayOfTimes({}, true); }
    // 0 or 7 for Sunday, then 1 for Monday to 6.
    int dayOfTimes(std::optional<Seconds> shifted = {}, bool isSeven = false) const;
    // How many days its month has.
    int dayAmountOfTimes(std::optional<Seconds> shifted = {}) const;
    // From 1 to 366.
    int daysOnYear(std::optional<Seconds> shifted = {}) const {
        return engine::utcDate(shifted.value_or(shiftedNow())).dayOfYear;
    }
    // That day of this week, which runs from Monday (1) to Sunday (7): now for today, else its noon.
    engine::Date findWeekDayTimes(int week) const;
    // Seconds until that day of next week begins.
    Seconds nextWeekDayTimes(int week) const;

    std::string hourOrMinute(std::optional<Seconds> shifted = {}) const;  // "9:05"
    struct Clock {
        std::string hour, min, sec;  // of two digits each
    };
    Clock hourOrMinuteSec(std::optional<Seconds> shifted = {}) const;
    std::string getHour(Seconds shifted) const { return hourOrMinuteSec(shifted).hour; }
    int getHour() const { return hourOfNow(); }
    static std::string secondToHHMMSS(Seconds second);                           // "100:00:00"
    static std::string formatDateTo_YYYY_MM_DD_HH_MM(const engine::Date& date);  // "2024.02.29-09:05"

    void doAtTime(Seconds server_t, std::function<void()> fun);

    // Starts the work of each new day, at midnight, and of the market, at its hour. Called after each login.
    void reset();
    std::optional<int> resetFour;  // the market's hour, once reset() has set it
    // Starts the work that comes every day at this hour; the next time may still be today.
    void setTimeReset(int reset_time);

    void updateDay();
    void updateDaySetTime(int reset_time);

    // A second clock, for guild battles.
    void setGuildBattleTime(Seconds t) { guildOffset = t - engine::uptime(); }
    Seconds getGuildBattleTime() const { return timeAt(guildOffset); }
    engine::Date getGuildBattleDate() const { return engine::utcDate(getGuildBattleTime() + zone); }
    int hourOfGuildNow() const { return getGuildBattleDate().hour; }

private:
    // Nothing is known before the first login but what the device says.
    static Seconds timeAt(const std::optional<Seconds>& offset) {
        return offset ? engine::uptime() + *offset : engine::now();
    }
    // The next time after `t` at which the server's clock shows this full hour.
    Seconds nextHour(int hour, Seconds t) const;
    void daily(int hour, Seconds at, std::function<void()> work);

    const Seconds zone;
    std::optional<Seconds> offset, guildOffset;       // from the device's uptime
    std::map<int, engine::Scheduler::Handle> timers;  // of the daily work, by hour
};
inline Shared<ServerTimeModule> ServerTime;
