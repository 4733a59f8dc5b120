#include "IconSet.h"

#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <regex>

namespace {

// Icons stand side by side in one picture, but share names for their gradients: each gets its own.
std::string withOwnNames(const std::string& body, const std::string& icon) {
    static const std::regex names(R"re((id="|url\(#|href="#))re");
    return std::regex_replace(body, names, "$01" + icon + "-");
}

}  // namespace

IconSource iconsFrom(const std::filesystem::path& iconsJson) {
    return [iconsJson, set = std::make_shared<nlohmann::json>()](const std::string& name,
                                                                 const std::filesystem::path& file) {
        if (set->empty()) *set = nlohmann::json::parse(std::ifstream(iconsJson));
        const auto& icons = set->at("icons");
        if (!icons.contains(name)) return false;
        std::ofstream(file) << withOwnNames(icons.at(name).at("body"), name);
        return true;
    };
}
