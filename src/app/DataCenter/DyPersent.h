#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Tabs of the gift shop, by the currency that its goods cost.
enum GiftShopTab : int { LB_PINK = 1, LB_CORGI = 2, LB_GOLD = 3, LB_FRIEND = 4 };  // pink and blue diamonds, ...

// Gift packs and sign-in. So far only the days left on the player's cards are there.
class DyPersentModule {
public:
    void init() { notThereYet("gift packs and sign-in"); }
    void updateDay() { init(); }

    bool waiting = false;  // a sign-in, a gift or a first purchase's reward can be taken
    bool checkRedPoint() const { return waiting; }

    int month_card = 0, week_card = 0;
};
inline Shared<DyPersentModule> DyPersent;
