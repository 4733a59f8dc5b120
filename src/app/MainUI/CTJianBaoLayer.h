#pragma once

#include "app/ScreenLayer.h"

// The business report: how the guests since the last one liked it, and ways to do better.
class CTJianBaoLayer : public ScreenLayer {
public:
    CTJianBaoLayer();
    // From the scores as they are now, in place of the report before.
    static void announce();

private:
    void showScore(int criterion, double score);
    void loadStarUI(int stars);
    void initManageSmall(int stars);
};
