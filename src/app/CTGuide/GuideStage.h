#pragma once

#include "app/CTGuide/GuideLines.h"
#include "app/CTGuide/GuideTarget.h"

class CTGuideLayer;
class HandLayer;

// What the tutorial has on the screen: one step at a time, each in place of the one before. Nothing of it outlives its
// scene. Keys are those of GuideLines.
class GuideStage {
public:
    using Then = std::function<void()>;
    ~GuideStage() { clear(); }

    // The screen is darkened, and the player reads.
    void talk(int key, Then then);
    // The same about one thing, which is framed.
    void note(int key, GuideTarget target, Then then, double delay = 0);

    struct Pointing {
        int caption = 0;  // a key
        double delay = 0;
        bool typed = true;
        double unseen = 0;          // seconds in which touches are taken, but nothing shows yet
        bool tapsAnywhere = false;  // it points at something that is only to be looked at
        GuideTarget inSight{};      // what else the caption must not cover
        Then otherwise{};           // when the thing is not there; usually whenLost
    };
    void hand(GuideTarget target, Then tapped, Pointing how);
    void hand(GuideTarget target, Then tapped) { hand(std::move(target), std::move(tapped), Pointing{}); }
    // No touch gets through until it has happened. With `seconds`, it is lost after so many.
    void wait(std::function<bool()> happened, Then then, double seconds = 0, int caption = 0);
    // A bare hand that neither darkens nor keeps touches. It shows whenever its target does.
    void hint(GuideTarget target, Then touched = {});
    void clear();

    Then whenLost;  // what a hand or a wait is for has not come

private:
    template <class Layer>
    Layer& show(engine::Ref<Layer> layer, std::int64_t z);
    CTGuideLayer& say(int key, Then then, bool typed = true);

    GuideLines lines;
    std::vector<engine::Weak<engine::Node>> layers;
};
