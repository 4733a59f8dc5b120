#pragma once

#include <functional>

#include "app/ScreenLayer.h"

// The China edition's terms of use, which the player must agree to before anything else.
class TermsLayer : public ScreenLayer {
public:
    static bool isAgreed();

    explicit TermsLayer(std::function<void()> agreed);

private:
    void tick(bool on);

    bool ticked = false;
};
