#pragma once

#include <functional>

#include "app/ScreenLayer.h"

// The terms of use, to be agreed to before anything else. The China edition's.
class TermsLayer : public ScreenLayer {
public:
    static bool isAgreed();

    explicit TermsLayer(std::function<void()> agreed);

private:
    void tick(bool on);

    bool ticked = false;
};
