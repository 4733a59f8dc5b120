#pragma once

#include "app/LoadedModules.h"

// Holds the client's copy of the game's state. Loading this module loads every state table, empty as before a login;
// unloading it unloads them.
class DyDataManagerModule {
public:
    DyDataManagerModule();

    // Prepares what is derived from the static tables, which must be loaded before.
    void init();

    void updateDay();
    void updateDaySetTime(int reset_time);

private:
    LoadedModules tables;
};
inline Shared<DyDataManagerModule> DyDataManager;
