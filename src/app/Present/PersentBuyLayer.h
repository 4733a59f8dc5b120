#pragma once

#include <string>

#include "app/ScreenLayer.h"

struct MallRow;

// Shows what a gift pack contains, with the button to buy it.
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

// Returns how often the player can still buy the pack, such as "3 left today".
std::string limitText(const MallRow& pack);
// Makes a week or month card glow on its frame, `raised` above the middle. A glow that an earlier pack left there is
// removed.
void showCardGlow(engine::Node& frame, const MallRow& pack, double raised = 0);
