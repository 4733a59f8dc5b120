#include "engine/text/Readable.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <tuple>

#include "engine/Log.h"
#include "engine/text/Catalogue.h"

namespace engine {

void refuse(const std::string& name, const std::string& content, std::size_t place, const std::string& why) {
    const auto end = content.begin() + std::ptrdiff_t(std::min(place, content.size()));
    throw std::runtime_error(formatted("{}:{}: {}", name, 1 + std::count(content.begin(), end, '\n'), why));
}

void requireReadable(const std::string& name, const std::string& content) try {
    const std::string lines = '\n' + content;
    for (const char* mark : {"\n<<<<<<< ", "\n>>>>>>> "}) {
        if (const auto place = lines.find(mark); place != lines.npos)
            refuse(name, content, place, "git has left both sides of a change here: leave the right one");
    }
    const auto is = [&](const char* ending) { return name.ends_with(ending); };
    if (is(".json") || is(".manifest") || is(".rig") || is(".ExportJson")) std::ignore = nlohmann::json::parse(content);
    if (!is(".po")) return;
    for (const PoEntry& entry : readPo(content))
        if (entry.fault) refuse(name, content, *entry.fault, "the game cannot read this line");
} catch (const nlohmann::json::parse_error& error) {
    refuse(name, content, error.byte, "is no sound JSON");
}

}  // namespace engine
