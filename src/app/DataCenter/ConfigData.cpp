#include "app/DataCenter/ConfigData.h"

#include "app/DebugLog.h"
#include "engine/files/Files.h"
#include "engine/text/Catalogue.h"

void ConfigDataModule::init() {
    load([](const std::string& file) {
        auto content = engine::files.readIfThere("res/data/" + file);
        if (content) content = engine::translated.inJson(std::move(*content));
        return content;
    });
    debugLog("load json data comp");
}
