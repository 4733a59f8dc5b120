#pragma once

#include "app/ScreenLayer.h"

struct FurnitureRow;

// Asks how many, from 1 to a limit.
class CountDialog : public ScreenLayer {
protected:
    // `repeats`: a finger that stays on plus or minus goes on counting.
    CountDialog(double shade, int first, int most, bool repeats);

    void showPiece(const FurnitureRow& furniture, int level);
    virtual void showCount();
    virtual void confirm() = 0;

    int count;
    const int most;
};
