#include "app/HotUpdater/UpdateFiles.h"

#include <algorithm>

#include "engine/files/Files.h"

namespace UpdateFiles {

bool isLeftover(std::string_view name) { return name.ends_with(".temp") || name.ends_with(".zip"); }

bool mayBePackage(std::string_view name) {
    if (name.empty() || name.front() == '.' || name.find_first_of("/\\:") != name.npos) return false;
    if (std::any_of(name.begin(), name.end(), [](unsigned char byte) { return byte < ' '; })) return false;
    if (name.ends_with(".temp") || name.ends_with(".new") || name.ends_with(".manifest")) return false;
    return name != success && name != unpacked && std::ranges::find(content, name) == std::end(content);
}

bool hasContent(const std::string& folder) {
    return std::ranges::any_of(content,
                               [&](const char* part) { return engine::files.folderExists(folder + "/" + part); });
}

}  // namespace UpdateFiles
