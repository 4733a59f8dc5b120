#pragma once

#include <string>

#include "app/ScreenLayer.h"

struct MallRow;

// What a gift pack holds, and the button to buy it.
class PersentBuyLayer : public ScreenLayer {
public:
    explicit PersentBuyLayer(const MallRow& pack);

private:
    void initUI();
    bool isCanBuyPresent() const;
    void buy();
    void bought();

    const MallRow& pack;
    bool justBought = false;
};

// "3 left today"
std::string limitText(const MallRow& pack);
// Lets a week or month card glow on its frame, so far above the middle. The glow of another pack goes.
void showCardGlow(engine::Node& frame, const MallRow& pack, double raised = 0);
