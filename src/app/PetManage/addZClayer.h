#pragma once

#include "app/DataCenter/PetData.h"
#include "app/ScreenLayer.h"
#include "app/public/Handout.h"

// A small window for a pet's loyalty: the treat that raises it, and a way to more.
class addZClayer : public ScreenLayer {
public:
    explicit addZClayer(const OwnPet& pet);

private:
    void UpdataUILayer();
    void useOne();
    void getMore();

    const int pet_id, own_id, prop_id;
    Handout treats;
};
