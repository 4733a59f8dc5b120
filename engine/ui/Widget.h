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
    bool takenOver = false;  // cancelled, but not because the finger was lifted beside the widget

    // Whether the finger was lifted, on the widget or beside it. False for the second half of a double click.
    bool isLifted() const { return name == ended || (name == cancelled && !takenOver); }
};

// A node that can be touched. Its touch area is its whole rectangle, transparent pixels included.
//
// A touch has "ended" when the finger was lifted on the widget. It is "cancelled" when the finger was lifted beside the
// widget, when a scroll view or the system has taken it over, or when it was the second half of a double click.
class Widget : public Node, public TouchTarget {
public:
    using Handler = std::function<void(const TouchEvent&)>;

    // A widget has one handler: a new one replaces the old.
    void onTouch(Handler handler);

    void setTouchEnabled(bool on) { touchable = on; }
    bool isTouchEnabled() const { return touchable; }
    // Makes the second half of a double click count too. For widgets that count or turn pages, where nobody pauses
    // between two taps.
    void countEachTap() { eachTap = true; }
    // Whether a touch on the widget stays hidden from what lies behind. On by default.
    void setSwallow(bool on) { swallow = on; }
    // When off, the widget takes no touches and has the disabled look.
    void setEnabled(bool on);
    bool isEnabled() const { return enabled; }
    // Changes only the look: a dim button may still take touches.
    virtual void setBright(bool on) { bright = on; }
    bool isBright() const { return bright; }
    bool isHeld() const { return finger != nobody; }
    // Call when a long press has begun: from then on, no scroll view takes the finger over, however it moves.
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
    // The widget's own reaction to a touch, before its handler is called.
    virtual void held(const Touch&) {}
    virtual void dragged(const Touch&) {}
    // `on`: the finger was lifted on the widget. `tell` calls the handler, so that the widget can also act after it.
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
