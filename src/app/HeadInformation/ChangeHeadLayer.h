#pragma once

#include "app/ScreenLayer.h"

// Every head icon of the game: which of them the player owns and for how long, and how to get the others.
class ChangeHeadLayer : public ScreenLayer {
public:
    ChangeHeadLayer();

private:
    void showIcons();
    void chooseHeadIcon(int icon_id);
    void initHeadUI();
    void showUseTime();
    void exchange();

    int chooseHeadId = 0;  // the one whose details show
};
