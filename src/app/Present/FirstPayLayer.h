#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

// The bonus for a first purchase, a page of the gift scene: it leads to the diamonds, and is claimed afterwards.
class FirstPayLayer : public engine::Widget {
public:
    FirstPayLayer();

private:
    void updatePayBtnState();

    LayoutMap uimap;
};
