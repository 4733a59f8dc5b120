#pragma once

#include "app/ScreenLayer.h"

// Lets the player redeem a gift code, and shows what it brings.
class CodeRewardLayer : public ScreenLayer {
public:
    CodeRewardLayer();

private:
    void redeem();
};
