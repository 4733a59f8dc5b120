#pragma once

#include "app/ScreenLayer.h"

// The business report: how the guests since the last one liked it, and ways to do better.
class CTJianBaoLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 10;

    CTJianBaoLayer();
    // In place of a report that is still open; none while the player is asked about his connection.
    static void showOn(engine::Node& mainScene);
    static void takeFrom(engine::Node& mainScene);

private:
    void showScore(int criterion, double score);
    void loadStarUI(int stars);
    void initManageSmall(int stars);
};
