#include "engine/scene/Scheduler.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Guard.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {
constexpr double tolerance = 1e-6;
// One-shot timers of this many seconds or more go by the clock: the time that the device sleeps counts too.
constexpr double clockTimer = 60;
constexpr double everyFrame = -1;
}  // namespace

Scheduler::Handle Scheduler::add(Node* owner, double period, bool repeats, std::function<void(double)> callback) {
    timers.push_back(std::make_shared<Timer>(Timer{++last, owner, period, repeats, std::move(callback), frame}));
    if (owner) owner->ownsTimers = true;
    return last;
}

Scheduler::Handle Scheduler::add(Node* owner, double period, bool repeats, Callback callback) {
    return add(owner, std::max(period, 0.0), repeats, [callback = std::move(callback)](double) { callback(); });
}

Scheduler::Handle Scheduler::eachFrame(std::function<void(double)> callback) {
    return add(nullptr, everyFrame, true, std::move(callback));
}

Scheduler::Handle Scheduler::eachFrame(Node& owner, std::function<void(double)> callback) {
    return add(&owner, everyFrame, true, std::move(callback));
}

Scheduler::Timer* Scheduler::find(Handle handle) const {
    // The list is sorted by handle.
    const auto found = std::lower_bound(timers.begin(), timers.end(), handle,
                                        [](const auto& timer, Handle wanted) { return timer->handle < wanted; });
    return found != timers.end() && (*found)->handle == handle && !(*found)->cancelled ? found->get() : nullptr;
}

void Scheduler::cancel(Handle handle) {
    if (Timer* timer = find(handle)) timer->cancelled = true;
}

void Scheduler::cancelAllOf(const Node& owner) {
    for (const auto& timer : timers) {
        if (timer->owner == &owner) timer->cancelled = true;
    }
}

void Scheduler::cancelAll() {
    for (const auto& timer : timers) timer->cancelled = true;
}

bool Scheduler::runs(Handle handle) const { return find(handle); }

void Scheduler::ownerEntered(const Node& owner) {
    for (const auto& timer : timers) {
        if (timer->owner == &owner && timer->waited == 0) timer->begunIn = frame;
    }
}

bool Scheduler::isDue(Timer& timer, double dt, double real) const {
    if (timer.period == everyFrame) return true;
    timer.waited += !timer.repeats && timer.period >= clockTimer ? real : dt;
    if (timer.waited < timer.period - tolerance) return false;
    // Keeps the time beyond the last full period, so that the timer doesn't drift. Drops missed periods, so that no
    // burst of calls follows a long frame.
    timer.waited = timer.period > 0 ? std::max(0.0, std::fmod(timer.waited + tolerance, timer.period) - tolerance) : 0;
    return true;
}

void Scheduler::step(double dt, double real) {
    // Timers that a callback starts are appended, and wait for a later frame.
    for (std::size_t i = 0, count = timers.size(); i < count; ++i) {
        const std::shared_ptr<Timer> timer = timers[i];
        if (timer->cancelled || timer->begunIn == frame) continue;
        if (timer->owner && (!timer->owner->isRunning() || timer->owner->isPaused())) continue;
        if (!isDue(*timer, dt, real)) continue;
        if (!timer->repeats) timer->cancelled = true;
        guarded("a timer", [&] { timer->callback(dt); });
    }
    std::erase_if(timers, [](const auto& timer) { return timer->cancelled; });
}

}  // namespace engine
