#include "IconSet.h"

#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>

namespace {

// Several icons may be in one picture, but they use the same ids for their gradients. So each id gets the icon's name
// in front.
std::string withOwnNames(std::string body, const std::string& icon) {
    for (const std::string_view before : {"id=\"", "url(#", "href=\"#"})
        for (std::size_t at = 0; (at = body.find(before, at)) != body.npos; at += icon.size())
            body.insert(at += before.size(), icon + "-");
    return body;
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
