#pragma once

#include "app/ScreenLayer.h"

// Takes the code of a gift, and shows what it brings.
class CodeRewardLayer : public ScreenLayer {
public:
    CodeRewardLayer();

private:
    void redeem();
};
