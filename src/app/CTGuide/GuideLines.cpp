#include "app/CTGuide/GuideLines.h"

#include "app/Edition.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Catalogue.h"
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

// The table without an edition's name is in Chinese. Who has none of his own and speaks otherwise reads the Korean one,
// like all that is not translated.
std::string ownTable() {
    const std::string own(edition().guideTexts);
    const bool speaksChinese = engine::translated.language().starts_with("zh");
    return own == "CTGuideString" && !speaksChinese ? "CTGuideStringKorea" : own;
}

}  // namespace

std::vector<GuideLine> GuideLines::of(int key) {
    if (lines.empty()) {
        for (const std::string& table : {ownTable(), std::string("CTGuideTwoString")}) {
            for (GuideLine& line : read(table)) lines[line.key].push_back(std::move(line));
        }
    }
    return lines[key];
}
