#pragma once

#include "app/CTGuide/GuideLines.h"
#include "app/CTGuide/GuideTarget.h"

class CTGuideLayer;
class HandLayer;

// Shows the tutorial's steps on the screen, one at a time: each replaces the one before. A step ends with its scene at
// the latest. Keys are those of GuideLines.
class GuideStage {
public:
    using Then = std::function<void()>;
    ~GuideStage() { clear(); }

    // Darkens the screen, and shows lines for the player to read.
    void talk(int key, Then then);
    // Like talk(), but about one thing on the screen, which gets a frame.
    void note(int key, GuideTarget target, Then then, double delay = 0);

    struct Pointing {
        int caption = 0;  // a key
        double delay = 0;
        bool typed = true;
        double unseen = 0;          // seconds in which touches are taken, but nothing shows yet
        bool tapsAnywhere = false;  // a tap beside the thing counts too, as it is only to be looked at
        GuideTarget inSight{};      // what else the caption must not cover
        Then otherwise{};           // called if the thing is missing; by default, `whenLost` is
    };
    void hand(GuideTarget target, Then tapped, Pointing how);
    void hand(GuideTarget target, Then tapped) { hand(std::move(target), std::move(tapped), Pointing{}); }
    // Takes all touches until `happened` is true. If `seconds` is given, calls `whenLost` after that time.
    void wait(std::function<bool()> happened, Then then, double seconds = 0, int caption = 0);
    // Shows only a hand, whenever its target is visible. Nothing is darkened, and touches get through.
    void hint(GuideTarget target, Then touched = {});
    void clear();

    Then whenLost;  // called if the target of hand() or the event of wait() hasn't come

private:
    template <class Layer>
    Layer& show(engine::Ref<Layer> layer, std::int64_t z);
    CTGuideLayer& say(int key, Then then, bool typed = true);

    GuideLines lines;
    std::vector<engine::Weak<engine::Node>> layers;
};
