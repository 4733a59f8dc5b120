#pragma once

#include "app/DataCenter/PetData.h"
#include "app/ScreenLayer.h"

// A small card above a pet's loyalty: the treat that raises it, and a way to more.
class addZClayer : public ScreenLayer {
public:
    // `button` is the place on the screen that was tapped.
    addZClayer(const OwnPet& pet, engine::Vec2 button);

private:
    void UpdataUILayer();
    void useOne() const;
    void getMore();

    const int pet_id, own_id, prop_id;
};
