#include "app/DataCenter/ConfigData.h"

#include "engine/Log.h"
#include "engine/files/Files.h"

void ConfigDataModule::init() {
    load([](const std::string& file) { return engine::files.readIfThere("res/data/" + file); });
    engine::log("load json data comp");
}
