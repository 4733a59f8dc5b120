#pragma once

#include "app/ScreenLayer.h"

// Asks how many, from 1 to a limit.
class CountDialog : public ScreenLayer {
protected:
    // `repeats`: a finger that stays on plus or minus goes on counting.
    CountDialog(double shade, int first, int most, bool repeats);

    virtual void showCount();
    virtual void confirm() = 0;

    int count;
    const int most;
};
