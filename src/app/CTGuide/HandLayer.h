#pragma once

#include <array>

#include "app/CTGuide/GuideTarget.h"
#include "app/ScreenLayer.h"

// Darkens the screen except for one thing, which gets a frame and a hand that points at it. Takes every touch, but only
// a tap on that thing leads on.
class HandLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 100;
    static constexpr double shade = 130;

    // Without `tapped` there is no hand, only the frame. `delay`: seconds until the frame shows.
    HandLayer(GuideTarget target, std::function<void()> tapped, double delay);

    // Called if the thing hasn't appeared, or has disappeared.
    std::function<void()> whenLost;
    // Called with the area that others should keep clear of: the frame, and the hand on it.
    std::function<void(engine::Rect)> whenMoved;
    bool tapsAnywhere = false;

    bool isShade() const override { return false; }  // it points at controls, which a shade would hide

private:
    void follow(double dt);
    void frame(engine::Rect thing);
    void touched(const engine::TouchEvent& event);

    GuideTarget target;
    std::function<void()> tapped;
    double delay, missed = 0;
    std::optional<engine::Rect> spot, lastSeen;
    engine::Ref<engine::Node> marks = engine::make<engine::Node>(), hand;
    std::array<engine::Ref<engine::Panel>, 4> shades;
};
