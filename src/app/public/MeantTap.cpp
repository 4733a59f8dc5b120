#include "app/public/MeantTap.h"

#include <string_view>
#include <utility>

#include "app/ScreenLayer.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {
constexpr int beforeAllOthers = -9999;
constexpr double steady = 10;  // what moves further is no tap
constexpr std::string_view mark = "meansItsTaps";
}  // namespace

void onMeantTap(Node& button, std::function<void()> callback, std::int64_t offer) {
    button.fields.set(mark, true);
    onTap(button, [&button, callback = std::move(callback), offer] {
        if (MeantTap->isMeant(button, offer)) callback();
    });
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

bool MeantTapModule::isWary(const Node& button) const {
    return button.fields.get(mark, false) && Loop::current()->time() - time < glance;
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
