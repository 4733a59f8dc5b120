#pragma once

#include "app/Shared.h"
#include "rules/GameTables.h"

// The static tables: ConfigData->st_menu.find(menu_id) gives a row or nothing.
class ConfigDataModule : public GameTables {
public:
    // Reads all tables. A downloaded table replaces the one in the package. A table that is missing or broken stops the
    // start with an exception that names it.
    void init();
};
inline Shared<ConfigDataModule> ConfigData;
