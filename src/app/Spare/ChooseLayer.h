#pragma once

#include "app/ScreenLayer.h"
#include "app/Spare/DyCall.h"

// The player picks the hero of a draw that runs for a limited time.
class ChooseLayer : public ScreenLayer {
public:
    // The data outlives the popup.
    ChooseLayer(DyCall& call, DyCall::LimitedDraw first);

private:
    void callHeroSelect();
    void callHeroCell(DyCall::LimitedDraw entry);
    void showHead(const LayoutMap& head, int hero_id, bool marked) const;

    DyCall& call;
    DyCall::LimitedDraw selected;
};
