#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// One text of a gettext PO file, with all its parts escaped as they stand there.
struct PoEntry {
    std::string context, text, translation;
    std::size_t place = 0;             // of the translation in the file
    bool isFuzzy = false;              // the translation of another text, until somebody has renewed it
    std::optional<std::size_t> fault;  // where a line begins that can't be read
};
std::vector<PoEntry> readPo(std::string_view po);

// The translations of one language, from a gettext PO file. What it lacks stays as it is.
class Catalogue {
public:
    Catalogue() = default;
    // Leaves out entries that are fuzzy, empty or broken.
    explicit Catalogue(std::string_view po);

    std::string operator()(const std::string& text) const;
    // A JSON text, or one that quotes alike, with its strings translated. Where a text has a translation of its own in
    // the given context (PO's msgctxt), that one counts.
    std::string inJson(std::string json, std::string_view context = {}) const;

    // As its header names it: "ja", "zh_CN". Empty without one.
    const std::string& language() const { return code; }

private:
    std::unordered_map<std::string, std::string> translations;  // both escaped, as PO and JSON write them
    std::string code;
};

// What layouts are built with, and whatever else the game reads its texts from.
inline Catalogue translated;

}  // namespace engine
