#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

// The bonus for a first purchase, a page of the gift scene. Its button leads to the diamond shop or, after the
// purchase, claims the bonus.
class FirstPayLayer : public engine::Widget {
public:
    FirstPayLayer();

private:
    void updatePayBtnState();

    LayoutMap uimap;
};
