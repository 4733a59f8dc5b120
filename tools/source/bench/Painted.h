#pragma once

#include <functional>

// What a frame asks of the graphics card.
struct Painted {
    int triangles = 0;
    double screens = 0;  // how often it paints each pixel, on average
};
Painted paintedBy(const std::function<void()>& frame);
