#pragma once

#include "app/ScreenLayer.h"

// Shows every head icon of the game: whether and for how long the player owns it, or how to get it.
class ChangeHeadLayer : public ScreenLayer {
public:
    ChangeHeadLayer();

private:
    void showIcons();
    void chooseHeadIcon(int icon_id);
    void initHeadUI();
    void showUseTime();
    void exchange();

    int chooseHeadId = 0;  // the icon whose details are shown
};
