#include "app/public/ServerTime.h"

#include <algorithm>

#include "app/Edition.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "engine/Strings.h"
#include "engine/scene/Loop.h"
#include "rules/Days.h"

using engine::formatText;
using engine::utcDate;
using engine::utcTime;

namespace {
constexpr int midnight = 0;
}  // namespace

ServerTimeModule::ServerTimeModule() : zone(edition().zone * secondsAnHour) {}

ServerTimeModule::~ServerTimeModule() {
    if (auto* loop = engine::Loop::current()) {
        for (const auto& [hour, timer] : timers) loop->scheduler.cancel(timer);
    }
}

int ServerTimeModule::dayOfTimes(std::optional<Seconds> shifted, bool isSeven) const {
    const int day = utcDate(shifted.value_or(shiftedNow())).weekday;
    return day == 0 && isSeven ? 7 : day;
}

int ServerTimeModule::dayAmountOfTimes(std::optional<Seconds> shifted) const {
    const auto date = utcDate(shifted.value_or(shiftedNow()));
    return utcDate(utcTime({.year = date.year, .month = date.month + 1, .day = 0})).day;
}

engine::Date ServerTimeModule::findWeekDayTimes(int week) const {
    auto date = getDate();
    if (week == dayOfToday()) return date;
    return utcDate(
        utcTime({.year = date.year, .month = date.month, .day = date.day + week - dayOfToday(), .hour = 12}));
}

ServerTimeModule::Seconds ServerTimeModule::nextWeekDayTimes(int week) const {
    const auto date = getDate();
    return utcTime({.year = date.year, .month = date.month, .day = date.day + 7 + week - dayOfToday()}) - shiftedNow();
}

std::string ServerTimeModule::hourOrMinute(std::optional<Seconds> shifted) const {
    const auto date = utcDate(shifted.value_or(shiftedNow()));
    return formatText("%d:%02d", date.hour, date.min);
}

ServerTimeModule::Clock ServerTimeModule::hourOrMinuteSec(std::optional<Seconds> shifted) const {
    const auto date = utcDate(shifted.value_or(shiftedNow()));
    return {formatText("%02d", date.hour), formatText("%02d", date.min), formatText("%02d", date.sec)};
}

std::string ServerTimeModule::secondToHHMMSS(Seconds second) {
    return formatText("%02d:%02d:%02d", second / secondsAnHour, second % secondsAnHour / 60, second % 60);
}

std::string ServerTimeModule::formatDateTo_YYYY_MM_DD_HH_MM(const engine::Date& date) {
    return formatText("%04d.%02d.%02d-%02d:%02d", date.year, date.month, date.day, date.hour, date.min);
}

void ServerTimeModule::doAtTime(Seconds server_t, std::function<void()> fun) {
    engine::Loop::current()->scheduler.after(static_cast<double>(server_t - getTime()), std::move(fun));
}

ServerTimeModule::Seconds ServerTimeModule::nextHour(int hour, Seconds t) const {
    const Seconds since = (t + zone - hour * secondsAnHour) % secondsADay;
    return t - since + secondsADay;
}

void ServerTimeModule::reset() {
    resetFour = days::marketHour;
    daily(midnight, nextHour(midnight, getTime()), [this] { updateDay(); });
    setTimeReset(days::marketHour);
}

void ServerTimeModule::setTimeReset(int reset_time) {
    daily(reset_time, nextHour(reset_time, getTime()), [this, reset_time] { updateDaySetTime(reset_time); });
}

// Runs `work` at `at`, and then every day at this hour. Each run computes the delay of the next one, so that neither a
// long pause nor a slow frame shifts the following days.
void ServerTimeModule::daily(int hour, Seconds at, std::function<void()> work) {
    auto& scheduler = engine::Loop::current()->scheduler;
    scheduler.cancel(timers[hour]);
    timers[hour] = scheduler.after(static_cast<double>(at - getTime()), [this, hour, at, work = std::move(work)] {
        const bool early = getTime() < at;
        daily(hour, early ? at : nextHour(hour, getTime()), work);
        if (!early) work();
    });
}

void ServerTimeModule::updateDay() { QvEventCenter->DispichEvent(QvEvent::NewDayOnServer); }

void ServerTimeModule::updateDaySetTime(int reset_time) {
    QvEventCenter->DispichEvent(QvEvent::ResetHourOnServer, reset_time);
}
