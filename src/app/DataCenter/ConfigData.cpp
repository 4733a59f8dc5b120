#include "app/DataCenter/ConfigData.h"

#include "app/DataCenter/RoleData.h"
#include "app/DebugLog.h"
#include "engine/files/Files.h"
#include "engine/text/Catalogue.h"
#include "rules/Digest.h"

void ConfigDataModule::init() {
    Digest read;
    load([&read](const std::string& file) {
        auto content = engine::files.readIfThere("res/data/" + file);
        if (!content) return content;
        read.add(*content);
        return std::optional(engine::translated.inJson(std::move(*content)));
    });
    if (RoleData) RoleData->data_md5 = read.text();
    debugLog("load json data comp");
}
