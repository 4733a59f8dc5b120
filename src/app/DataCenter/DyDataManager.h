#pragma once

#include "app/Shared.h"

// Holds the client's copy of the game's state: loading it loads every state table, empty as before a login.
class DyDataManagerModule {
public:
    DyDataManagerModule();

    // Prepares what follows from the static tables, which have to be loaded.
    void init();

    void updateDay();
    void updateDaySetTime(int reset_time);
};
inline Shared<DyDataManagerModule> DyDataManager;
