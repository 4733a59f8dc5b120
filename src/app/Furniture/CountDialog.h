#pragma once

#include "app/ScreenLayer.h"

struct FurnitureRow;

// Asks the player for a number of decorations, from 1 to a limit.
class CountDialog : public ScreenLayer {
protected:
    // `repeats`: whether the number goes on changing while plus or minus is held.
    CountDialog(double shade, int first, int most, bool repeats);

    void showPiece(const FurnitureRow& furniture, int level);
    virtual void showCount();
    virtual void confirm() = 0;

    int count;
    const int most;
};
