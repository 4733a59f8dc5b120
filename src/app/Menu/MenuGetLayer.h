#pragma once

#include "app/ScreenLayer.h"

// Celebrates a recipe that the player has got, until he taps. If he already had the recipe, the screen shows the chips
// that he gets for it instead of the New mark.
class MenuGetLayer : public ScreenLayer {
public:
    explicit MenuGetLayer(int menu_id, bool isNew = true);

private:
    void showGetUI(int menu_id, bool isNew);
    void showNewMark();
};
