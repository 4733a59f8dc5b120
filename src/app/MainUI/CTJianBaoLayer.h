#pragma once

#include "app/ScreenLayer.h"

// The business report: how satisfied the guests since the last report were, and shortcuts to what the player can
// improve.
class CTJianBaoLayer : public ScreenLayer {
public:
    CTJianBaoLayer();
    // Announces a report with the scores as they are now. It replaces the last one, open or still waiting.
    static void announce();

private:
    void showScore(int criterion, double score);
    void loadStarUI(int stars);
    void initManageSmall(int stars);
};
