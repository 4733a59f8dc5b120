#include "app/public/QuickTaps.h"

#include <numeric>
#include <utility>

#include "engine/scene/Loop.h"

using namespace engine;

namespace {
constexpr double restTime = 0.5;
}

FingerRest::FingerRest(Node& node, std::function<void()> send) : node(node), send(std::move(send)) {
    node.whenLeft([this] { end(); });
    events.on(QvEvent::EnterBackground, [this] { end(); });  // he may go on with another device
}

void FingerRest::begin() {
    stopTimer();
    waits = true;
    timer = node.after(restTime, [this] {
        timer = Scheduler::none;
        end();
    });
}

void FingerRest::breakOff() { stopTimer(); }

void FingerRest::end() {
    stopTimer();
    if (std::exchange(waits, false)) send();
}

void FingerRest::drop() {
    stopTimer();
    waits = false;
}

void FingerRest::stopTimer() {
    if (timer != Scheduler::none) Loop::current()->scheduler.cancel(std::exchange(timer, Scheduler::none));
}

// ---- pieces ----

Handout::Handout(Node& screen, std::function<void(int, int)> send)
    : send(std::move(send)), rest(screen, [this] {
          if (!counted.count) return;
          sent.push_back(std::exchange(counted, {}));
          this->send(sent.back().prop_id, sent.back().count);
      }) {}

void Handout::press() {
    added = 0;
    rest.breakOff();
}

void Handout::add(int prop_id) {
    if (counted.prop_id != prop_id) rest.end();
    counted.prop_id = prop_id;
    ++counted.count;
    ++added;
}

void Handout::takeBack() { counted.count -= std::exchange(added, 0); }

void Handout::lift() {
    if (counted.count) rest.begin();
}

void Handout::answered() {
    if (!sent.empty()) sent.pop_front();
}

int Handout::given(int prop_id) const {
    const auto add = [prop_id](int sum, const Batch& batch) {
        return sum + (batch.prop_id == prop_id ? batch.count : 0);
    };
    return std::accumulate(sent.begin(), sent.end(), add(0, counted), add);
}
