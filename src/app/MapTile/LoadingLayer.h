#pragma once

#include "app/ScreenLayer.h"

// Covers the screen while the restaurant is built: a picture, a bar along which somebody walks, and a hint.
class LoadingLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 1000;

    LoadingLayer();
    // Moves the bar up to `percent` within `within` seconds. It never goes back.
    void setPercentLayer(double percent, double within);

private:
    static constexpr double slow = 8, fast = 100;  // percent a second

    void advance(double percent, double perSecond);
    void show(double percent);

    double target = 0, speed = 0;
};
