#pragma once

#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/Geometry.h"
#include "engine/scene/Clicks.h"

namespace engine {

class Node;

// One finger on the screen, in screen units. A touch in the bars beside the picture lies outside the screen's size.
struct Touch {
    int finger = 0;
    Vec2 position, previous, start;
};

// Something that takes single touches. A target that doesn't claim a touch hears nothing more of that finger.
class TouchTarget {
public:
    virtual ~TouchTarget() = default;
    virtual bool touchBegan(const Touch& touch) = 0;  // true claims the touch
    virtual void touchMoved(const Touch& touch) = 0;
    virtual void touchEnded(const Touch& touch) = 0;
    virtual void touchCancelled(const Touch& touch) = 0;
    // Whether a touch goes no further than this target. Asked after each handler has run.
    virtual bool swallowsTouches() const = 0;
    // Whether the second half of a double click is a tap of its own.
    virtual bool countsEachTap() const { return false; }
};

struct TouchListener : TouchTarget {
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved, ended, cancelled;
    bool swallows = false;
    bool watches = false;  // hears of the finger until it is lifted, even if something else takes it over
    bool enabled = true;

    bool touchBegan(const Touch& touch) override { return began && began(touch); }
    void touchMoved(const Touch& touch) override { call(moved, touch); }
    void touchEnded(const Touch& touch) override { call(ended, touch); }
    void touchCancelled(const Touch& touch) override { call(cancelled ? cancelled : ended, touch); }
    bool swallowsTouches() const override { return swallows; }

private:
    // Calls a copy, as the handler may be replaced while it runs.
    static void call(std::function<void(const Touch&)> handler, const Touch& touch) {
        if (handler) handler(touch);
    }
};

// A listener that hears of several fingers at once. `moved` lists every finger that is still down.
struct MultiTouchListener {
    using Handler = std::function<void(const std::vector<Touch>&)>;
    Handler began, moved, ended, cancelled;
    bool enabled = true;
};

// Hands touches out, in this order for every phase:
// 1. listeners with a fixed number, lowest first;
// 2. widgets and listeners bound to a node, front to back as drawn;
// 3. multi-touch listeners. A finger whose first touch was swallowed stays unknown to everything behind until it is
//    lifted, so what lies under a popup never pans.
//
// Who has a finger:
// - A target that has claimed a finger hears of exactly one end, whatever happens meanwhile: "ended" when the finger is
//   lifted, else "cancelled". So what begins with a touch can rely on its end.
// - "Cancelled" comes when something else takes the finger over, when the system or the window takes it away, or when
//   the target leaves the scene. Only a listener that has been removed hears nothing more.
// - A double click is one click: widgets get "cancelled" for its second half, whatever the first half reached, opened
//   or closed. On a widget that counts or turns pages (`countsEachTap()`), the second half counts too if the first was
//   on the same widget.
// - A scroll view takes a finger over as soon as it drags in the view's direction. From then on, only listeners that
//   watch still hear of it too. A widget on which a long press has begun can prevent this with `keep()`.
// - Anything that moves by itself stops while a finger is on it (`isTouched(node)`), and then goes on.
// - The mouse wheel does nothing while a finger is down.
class Dispatcher {
public:
    using ListenerRef = std::shared_ptr<TouchListener>;
    using MultiRef = std::shared_ptr<MultiTouchListener>;

    ListenerRef listen(int number, TouchListener listener);
    ListenerRef listen(Node& node, TouchListener listener);  // ends with the node
    MultiRef listen(MultiTouchListener listener);
    void remove(const ListenerRef& listener);
    void remove(const MultiRef& listener);
    void removeAll();

    // Turns touches on or off. While they are off, none is handed out. When they are on again, the targets of fingers
    // that were lifted meanwhile get "cancelled".
    void setEnabled(bool on);
    bool isEnabled() const;
    // Call this when something has opened by itself: new touches are ignored for `seconds`, as a player who is still
    // tapping hasn't seen it yet.
    void letSee(double seconds = 0.5);
    // Returns when the player will see what is happening now, as a time on the clock of `secondsSeen`.
    double nextPicture();

    // Called by the window, or by a test.
    void fingerDown(int finger, Vec2 position);
    void fingerMoved(int finger, Vec2 position);
    void fingerUp(int finger);
    void fingerCancelled(int finger);
    void cancelAll();
    bool isTouched() const { return !fingers.empty(); }
    // Whether a finger has come down on the node or anything inside it, and is still there.
    bool isTouched(const Node& node) const;
    // Whether a touch on the node's middle would reach it, because nothing lies in front.
    bool reaches(const Node& node) const;
    // Scrolls the view under the pointer. If there is none, the wheel acts as a pinch, unless a widget under the
    // pointer takes touches and isn't on the ground (a node whose field "ground" is set).
    void wheel(Vec2 position, double steps);
    void beginFrame(double dt);
    void endFrame();
    Clicks clicks;
    // Stops scroll views from taking the finger over.
    void keep(int finger);
    void nodeLeft(Node& node);
    void forget(Node& node);

private:
    struct Claim {
        TouchTarget* target;
        Node* node;            // absent for listeners with a number
        ListenerRef listener;  // absent for widgets
    };
    struct Finger {
        Touch touch;
        std::vector<Claim> claims;
        std::vector<MultiRef> followers;
        Vec2 reported;  // to the followers
        bool isTakenForGood = false;
        bool liftedWhileOff = false;
        bool isSecondHalf = false;  // of a double click
    };
    struct Numbered {
        int number;
        ListenerRef listener;
    };
    enum class Phase { moved, ended, cancelled };
    static constexpr double unlimited = std::numeric_limits<double>::infinity();

    bool offer(Finger& finger, const Claim& claim);
    std::vector<Claim> targetsAt(Vec2 point) const;
    void collect(Node& node, Vec2 point, bool cutOff, std::vector<Claim>& targets) const;
    void finish(int finger, Phase phase);
    void handOverDrag(Finger& finger);
    void handOver(Finger& finger, Node& view);
    void reportMoves();
    void noteTap();
    static void tell(const Claim& claim, Phase phase, const Touch& touch);
    static void tell(const MultiRef& listener, MultiTouchListener::Handler MultiTouchListener::* which,
                     const std::vector<Touch>& touches);

    std::vector<Numbered> numbered;
    std::multimap<Node*, ListenerRef> bound;
    std::vector<MultiRef> multi;
    std::map<int, Finger> fingers;
    double secondsSeen = 0;               // how long the player has watched; the clock of `clicks`
    double frameTime = 0, lastFrame = 0;  // `frameTime` ignores a single slow frame
    double nextFrameAtMost = unlimited;   // the most that it adds to `secondsSeen`; limited after a tap or an answer
    double offUntil = 0;                  // new touches are ignored until then; see letSee()
    bool enabled = true;
    bool unreportedMoves = false;
};

}  // namespace engine
