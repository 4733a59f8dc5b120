#pragma once

#include <array>

#include "app/CTGuide/GuideTarget.h"
#include "app/ScreenLayer.h"

// Darkens all but one thing, frames it and points at it. It takes every touch; only a tap on that thing leads on.
class HandLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 100;
    static constexpr double shade = 130;

    // Without `tapped` there is no hand, only the frame. `delay`: seconds until it shows.
    HandLayer(GuideTarget target, std::function<void()> tapped, double delay);

    // The thing has not come, or has gone.
    std::function<void()> whenLost;
    // What others should keep clear of: the frame, and the hand on it.
    std::function<void(engine::Rect)> whenMoved;
    bool tapsAnywhere = false;

    bool isShade() const override { return false; }  // controls are what it points at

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
