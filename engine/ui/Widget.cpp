#include "engine/ui/Widget.h"

#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {

namespace {
constexpr double strayDistance = 5;  // in units; a shorter move doesn't count, as a resting finger trembles
}

void Widget::onTouch(Handler handler) {
    // A handler that is replaced while it runs lives until its call has returned.
    this->handler = handler ? std::make_shared<const Handler>(std::move(handler)) : nullptr;
}

void Widget::setEnabled(bool on) {
    enabled = on;
    setBright(on);
}

bool Widget::hits(Vec2 point) const {
    const double reach = fields.get("reach", 0.0);
    const Size own = size();
    return Rect{-reach, -reach, own.width + 2 * reach, own.height + 2 * reach}.contains(fromWorld(point));
}

void Widget::keepFinger() {
    if (isHeld()) Loop::current()->dispatcher.keep(finger);
}

void Widget::report(const TouchEvent& event) {
    const auto running = handler;
    if (running) guarded("a touch handler", [&] { (*running)(event); });
}

bool Widget::touchBegan(const Touch& touch) {
    if (!touchable || !enabled || !hits(touch.position)) return false;
    if (isHeld()) return true;  // a second finger is claimed, but not reported
    finger = touch.finger;
    strayed = false;
    held(touch);
    report({TouchEvent::began, touch, *this});
    return true;
}

void Widget::touchMoved(const Touch& touch) {
    if (touch.finger != finger) return;
    strayed |= (touch.position - touch.start).length() >= strayDistance;
    if (!strayed) return;
    dragged(touch);
    report({TouchEvent::moved, touch, *this});
}

void Widget::release(const Touch& touch, bool on, bool takenOver) {
    if (touch.finger != finger) return;
    finger = nobody;
    released(touch, on, [&] { report({on ? TouchEvent::ended : TouchEvent::cancelled, touch, *this, takenOver}); });
}

void Widget::touchEnded(const Touch& touch) { release(touch, hits(touch.position), false); }

void Widget::touchCancelled(const Touch& touch) { release(touch, false, true); }

}  // namespace engine
