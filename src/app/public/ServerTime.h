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

    // Sets the server's time. From then on, it is counted by the device's uptime, so changes of the device's clock
    // don't matter.
    void setTime(Seconds tm) { offset = tm - engine::uptime(); }
    Seconds getTime() const { return timeAt(offset); }
    Seconds getTimeZoneDelta() const { return zone; }
    Seconds shiftedNow() const { return getTime() + zone; }

    engine::Date getDate() const { return engine::utcDate(shiftedNow()); }
    int hourOfNow() const { return getDate().hour; }
    int mouthOfYear() const { return getDate().month; }
    int dayOfToday() const { return dayOfTimes({}, true); }
    // Returns the weekday: 1 for Monday to 6 for Saturday. Sunday is 0, or 7 with `isSeven`.
    int dayOfTimes(std::optional<Seconds> shifted = {}, bool isSeven = false) const;
    // Returns the number of days in the month.
    int dayAmountOfTimes(std::optional<Seconds> shifted = {}) const;
    // Returns the day of the year, from 1 to 366.
    int daysOnYear(std::optional<Seconds> shifted = {}) const {
        return engine::utcDate(shifted.value_or(shiftedNow())).dayOfYear;
    }
    // Returns a day of the current week, from Monday (1) to Sunday (7): the present time if it is today, otherwise
    // noon.
    engine::Date findWeekDayTimes(int week) const;
    // Returns the seconds until the given day of next week begins.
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

    // Schedules the daily work: the new day's at midnight, and the market's at its own hour. Called after each login.
    void reset();
    std::optional<int> resetFour;  // the market's hour, once reset() has set it
    // Schedules the work that is due every day at this hour; the next time may still be today.
    void setTimeReset(int reset_time);

    void updateDay();
    void updateDaySetTime(int reset_time);

    // A second clock, for guild battles.
    void setGuildBattleTime(Seconds t) { guildOffset = t - engine::uptime(); }
    Seconds getGuildBattleTime() const { return timeAt(guildOffset); }
    engine::Date getGuildBattleDate() const { return engine::utcDate(getGuildBattleTime() + zone); }
    int hourOfGuildNow() const { return getGuildBattleDate().hour; }

private:
    // Before the first login, only the device's clock is known.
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
