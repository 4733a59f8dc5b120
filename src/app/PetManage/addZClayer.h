#pragma once

#include "app/DataCenter/PetData.h"
#include "app/ScreenLayer.h"
#include "app/public/Handout.h"

// A card above the plus button in a pet's row, with the treat that raises the pet's loyalty and a button to get more.
// The row itself shows the effect.
class addZClayer : public ScreenLayer {
public:
    // `plus` = where the middle of that button is on the screen.
    addZClayer(const OwnPet& pet, engine::Vec2 plus);

private:
    void UpdataUILayer();
    void useOne();
    void getMore();

    const int pet_id, own_id, prop_id;
    Handout treats;
};
