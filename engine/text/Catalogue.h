#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// An entry of a gettext PO file. Its texts are still escaped, as in the file.
struct PoEntry {
    std::string context, text, translation;
    std::size_t place = 0;             // of the translation in the file
    bool isFuzzy = false;              // the translation was made for another text, and nobody has checked it yet
    std::optional<std::size_t> fault;  // where the first line begins that can't be read
};
std::vector<PoEntry> readPo(std::string_view po);

// The translations of one language, from a gettext PO file. Texts without a translation stay as they are.
class Catalogue {
public:
    Catalogue() = default;
    // Leaves out entries that are fuzzy, empty or broken.
    explicit Catalogue(std::string_view po);

    std::string operator()(const std::string& text) const;
    // Translates the strings in a JSON text, or in another format with the same quotes and escapes. A text's
    // translation for the given context (PO's msgctxt) is preferred to the general one.
    std::string inJson(std::string json, std::string_view context = {}) const;

    // The language code from the PO file's header, such as "ja" or "zh_CN". Empty without a header.
    const std::string& language() const { return code; }

private:
    std::unordered_map<std::string, std::string> translations;  // both escaped, as PO and JSON write them
    std::string code;
};

// The translations of the running edition, for layouts and everything else that the game reads its texts from.
inline Catalogue translated;

}  // namespace engine
