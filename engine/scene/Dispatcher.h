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

// Something that takes single touches. Without a claim a target hears no more of the finger.
class TouchTarget {
public:
    virtual ~TouchTarget() = default;
    virtual bool touchBegan(const Touch& touch) = 0;  // claims the touch
    virtual void touchMoved(const Touch& touch) = 0;
    virtual void touchEnded(const Touch& touch) = 0;
    virtual void touchCancelled(const Touch& touch) = 0;
    // Asked after each handler has run: a swallowed touch goes no further.
    virtual bool swallowsTouches() const = 0;
    // Whether the second half of a double click is a tap of its own.
    virtual bool countsEachTap() const { return false; }
};

struct TouchListener : TouchTarget {
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved, ended, cancelled;
    bool swallows = false;
    bool watches = false;  // hears of the finger to its end, also when somebody else takes it over
    bool enabled = true;

    bool touchBegan(const Touch& touch) override { return began && began(touch); }
    void touchMoved(const Touch& touch) override { call(moved, touch); }
    void touchEnded(const Touch& touch) override { call(ended, touch); }
    void touchCancelled(const Touch& touch) override { call(cancelled ? cancelled : ended, touch); }
    bool swallowsTouches() const override { return swallows; }

private:
    // A copy: the handler may be replaced while it runs.
    static void call(std::function<void(const Touch&)> handler, const Touch& touch) {
        if (handler) handler(touch);
    }
};

// Hears of several fingers at once. `moved` lists every finger that is still down.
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
// - Whoever claims a finger hears of one end, whatever happens to them meanwhile: "ended" when it is lifted, else
//   "cancelled". So what begins with a touch can rely on its end.
// - "Cancelled" comes when somebody else takes the finger over, the system or the window takes it away, or the claimant
//   leaves the scene. Who removes his own listener knows, and hears nothing.
// - A double click is one click: for widgets its second half ends as "cancelled", whatever the first has met, opened or
//   closed there. Where one counts or leafs, each tap counts from the second on the same widget.
// - A view that scrolls takes a finger over as soon as it drags along the view, and then has it alone, but for
//   listeners that only watch; a widget on which a hold has begun may keep it.
// - What moves by itself stands still while a finger is on it (`isTouched(node)`), and then goes on.
// - The wheel waits for all fingers.
class Dispatcher {
public:
    using ListenerRef = std::shared_ptr<TouchListener>;
    using MultiRef = std::shared_ptr<MultiTouchListener>;

    ListenerRef listen(int number, TouchListener listener);
    ListenerRef listen(Node& node, TouchListener listener);  // goes with the node
    MultiRef listen(MultiTouchListener listener);
    void remove(const ListenerRef& listener);
    void remove(const MultiRef& listener);
    void removeAll();

    // Off: no touch reaches any node. On again, whoever waits for a finger that was lifted meanwhile gets "cancelled".
    void setEnabled(bool on);
    bool isEnabled() const;
    // Something has come up by itself: for a moment no finger comes down, as who still taps hasn't seen it.
    void letSee(double seconds = 0.5);
    // From when on the player sees what is happening now, on the clock of the clicks.
    double nextPicture();

    // What the window reports, or a test.
    void fingerDown(int finger, Vec2 position);
    void fingerMoved(int finger, Vec2 position);
    void fingerUp(int finger);
    void fingerCancelled(int finger);
    void cancelAll();
    bool isTouched() const { return !fingers.empty(); }
    // Whether a finger has come down on the node or anything inside it, and is still there.
    bool isTouched(const Node& node) const;
    // Whether a finger on the node's middle would be the node's: nothing lies in front.
    bool reaches(const Node& node) const;
    // The wheel scrolls the view below it. Where no widget swallows but those on a node whose field "ground" is set, it
    // pinches.
    void wheel(Vec2 position, double steps);
    void beginFrame(double dt);
    void endFrame();
    Clicks clicks;
    // Nobody takes the finger over any more.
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
    double secondsSeen = 0;               // by the player: what the clicks go by
    double frameTime = 0, lastFrame = 0;  // the first passes over a single frame that takes long
    double nextFrameAtMost = unlimited;   // less after a tap or an answer
    double offUntil = 0;                  // what has come up by itself is seen first
    bool enabled = true;
    bool unreportedMoves = false;
};

}  // namespace engine
