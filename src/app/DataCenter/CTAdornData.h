#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// The decorations, placed and stored. So far only the theme is there.
class CTAdornDataModule {
public:
    int Theme_ID = 0;

    // Takes records as the server sends them: state 1 = placed, else stored.
    template <class Records>
    void initAdornData(const Records&) {
        notThereYet("decorations");
    }
    // Forgets what was placed, and every edit that is not saved.
    void forgetPlaced() {}
};
inline Shared<CTAdornDataModule> CTAdornData;
