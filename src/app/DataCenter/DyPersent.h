#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Gift packs and sign-in. So far only the days left on the player's cards are there.
class DyPersentModule {
public:
    void init() { notThereYet("gift packs and sign-in"); }
    void updateDay() { init(); }

    int month_card = 0, week_card = 0;
};
inline Shared<DyPersentModule> DyPersent;
