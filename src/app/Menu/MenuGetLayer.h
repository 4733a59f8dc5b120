#pragma once

#include "app/ScreenLayer.h"

// Celebrates a recipe that the player has got, until it is tapped away. Of one that was known already it shows the
// chips instead of the New mark.
class MenuGetLayer : public ScreenLayer {
public:
    explicit MenuGetLayer(int menu_id, bool isNew = true);

private:
    void showGetUI(int menu_id, bool isNew);
    void showNewMark();
};
