#pragma once

#include "app/LoadedModules.h"

// Holds the client's copy of the game's state: loading it loads every state table, empty as before a login, and they go
// with it.
class DyDataManagerModule {
public:
    DyDataManagerModule();

    // Prepares what follows from the static tables, which have to be loaded.
    void init();

    void updateDay();
    void updateDaySetTime(int reset_time);

private:
    LoadedModules tables;
};
inline Shared<DyDataManagerModule> DyDataManager;
