#pragma once

#include <functional>
#include <memory>

#include "engine/scene/Dispatcher.h"
#include "engine/scene/Node.h"

namespace engine {

class Widget;

struct TouchEvent {
    enum Name { began, moved, ended, cancelled };
    Name name;
    const Touch& touch;
    Widget& target;
    bool takenOver = false;  // when cancelled: the finger was not lifted, somebody else has it now

    // On the widget or beside it.
    bool isLifted() const { return name == ended || (name == cancelled && !takenOver); }
};

// A node that can be touched. Its touch area is its whole rectangle, transparent pixels included.
//
// "Ended" means lifted on the widget; "cancelled" lifted off it, taken over by a scroll view, taken by the system, or
// the second half of a double click.
class Widget : public Node, public TouchTarget {
public:
    using Handler = std::function<void(const TouchEvent&)>;

    // One handler a widget: a new one replaces the old.
    void onTouch(Handler handler);

    void setTouchEnabled(bool on) { touchable = on; }
    bool isTouchEnabled() const { return touchable; }
    // For what counts or leafs: nobody waits there between two taps.
    void countEachTap() { eachTap = true; }
    // Whether a touch on the widget stays hidden from what lies behind. On until told otherwise.
    void setSwallow(bool on) { swallow = on; }
    // Off: no touches, and the disabled look.
    void setEnabled(bool on);
    bool isEnabled() const { return enabled; }
    // The look alone: a dim button may still answer.
    virtual void setBright(bool on) { bright = on; }
    bool isBright() const { return bright; }
    bool isHeld() const { return finger != nobody; }
    // A hold has begun: however the finger moves, no scroll view takes it over.
    void keepFinger();

    // Whether the point of the screen lies on the widget.
    virtual bool hits(Vec2 point) const;

    TouchTarget* touchTarget() override { return this; }
    bool touchBegan(const Touch& touch) final;
    void touchMoved(const Touch& touch) final;
    void touchEnded(const Touch& touch) final;
    void touchCancelled(const Touch& touch) final;
    bool swallowsTouches() const override { return swallow; }
    bool countsEachTap() const override { return eachTap; }
    bool swallowsAt(Vec2 point) const override { return touchable && enabled && swallow && hits(point); }

protected:
    // The widget's own part of a touch, before its handler hears of it.
    virtual void held(const Touch&) {}
    virtual void dragged(const Touch&) {}
    // `on`: lifted on the widget. `tell` calls the handler, so that a widget can act after it.
    virtual void released(const Touch&, bool /*on*/, const std::function<void()>& tell) { tell(); }
    void onLeave() override { finger = nobody; }

private:
    static constexpr int nobody = -1000;
    void report(const TouchEvent& event);
    void release(const Touch& touch, bool on, bool takenOver);

    std::shared_ptr<const Handler> handler;
    int finger = nobody;
    bool touchable = false, swallow = true, enabled = true, bright = true, strayed = false, eachTap = false;
};

}  // namespace engine
