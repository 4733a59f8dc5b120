#pragma once

#include "app/ScreenLayer.h"
#include "app/Spare/DyCall.h"

// Lets the player choose the hero of a limited-time draw.
class ChooseLayer : public ScreenLayer {
public:
    // `call` must outlive the popup.
    ChooseLayer(DyCall& call, DyCall::LimitedDraw first);

private:
    void callHeroSelect();
    void callHeroCell(DyCall::LimitedDraw entry);
    void showHead(const LayoutMap& head, int hero_id, bool marked) const;

    DyCall& call;
    DyCall::LimitedDraw selected;
};
