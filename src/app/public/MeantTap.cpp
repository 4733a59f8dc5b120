#include "app/public/MeantTap.h"

#include <utility>

#include "app/ScreenLayer.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {
constexpr int beforeAllOthers = -9999;
constexpr double steady = 10;  // what moves further is no tap
}  // namespace

void onMeantTap(Node& button, std::function<void()> callback, std::int64_t offer) {
    const auto tapped = [&button, callback = std::move(callback), offer] {
        if (MeantTap->isMeant(button, offer)) callback();
    };
    onTap(button, tapped, true);
}

MeantTapModule::MeantTapModule() {
    TouchListener taps;
    taps.began = [](const Touch&) { return true; };
    taps.ended = [this](const Touch& touch) {
        if ((touch.position - touch.start).length() < steady) tapped(touch.position);
    };
    taps.cancelled = [](const Touch&) {};
    listener = Loop::current()->dispatcher.listen(beforeAllOthers, std::move(taps));
}

MeantTapModule::~MeantTapModule() {
    if (Loop::current()) Loop::current()->dispatcher.remove(listener);
}

// Whatever it meets, be it the wait for an answer.
void MeantTapModule::tapped(Vec2 point) {
    const double now = Loop::current()->time();
    again = now - std::exchange(time, now) < glance;
    placeBefore = std::exchange(place, point);
    if (!again) met = nullptr;
}

bool MeantTapModule::isMeant(Node& button, std::int64_t offer) {
    const bool wasTapped = again && dynamic_cast<Widget&>(button).hits(placeBefore);
    if (wasTapped && (met.get() != &button || offered != offer)) return false;
    met = &button;
    offered = offer;
    return true;
}
