#include "app/CTGuide/GuideLines.h"

#include "app/Edition.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "rules/tables/Loader.h"

namespace {

std::vector<GuideLine> read(const std::string& table) {
    const std::string file = "guide/" + table + ".json";
    try {
        return tables::readRows<GuideLine>(file, engine::files.readIfThere("res/data/" + file).value_or(""));
    } catch (const tables::TableError& error) {
        engine::log("error: {}", error.what());  // the hand leads on without words
        return {};
    }
}

}  // namespace

std::vector<GuideLine> GuideLines::of(int key) {
    if (lines.empty()) {
        for (const std::string& table : {std::string(edition().guideTexts), std::string("CTGuideTwoString")}) {
            for (GuideLine& line : read(table)) lines[line.key].push_back(std::move(line));
        }
    }
    return lines[key];
}
