#pragma once

#include "app/DataCenter/PetData.h"
#include "app/ScreenLayer.h"
#include "app/public/Handout.h"

// A card above the plus of a pet's row: the treat that raises its loyalty, and a way to more. The row shows what it
// does.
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
