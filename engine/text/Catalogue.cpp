#include "engine/text/Catalogue.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::string_view special = "\n\t\"\\", spelled = "nt\"\\";

std::string escaped(std::string_view text) {
    std::string out;
    for (const char c : text) {
        const std::size_t which = special.find(c);
        if (which != special.npos) out += '\\';
        out += which == special.npos ? c : spelled[which];
    }
    return out;
}

std::string unescaped(std::string_view text) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) out += text[i] == '\\' ? special[spelled.find(text[++i])] : text[i];
    return out;
}

// One text may have a translation for each context.
std::string inContext(std::string_view context, std::string_view text) {
    return std::string(context).append(1, '\4').append(text);
}

// Where the string ends that begins with the quote at `open`.
std::size_t closingQuote(std::string_view text, std::size_t open) {
    for (std::size_t at = open + 1; at < text.size(); ++at) {
        if (text[at] == '"') return at;
        if (text[at] == '\\') ++at;
    }
    return text.npos;
}

// Whether it can stand between the quotes of a JSON string, and be unescaped.
bool isSound(std::string_view text) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (static_cast<unsigned char>(text[i]) < ' ') return false;
        if (text[i] == '\\' && (++i == text.size() || spelled.find(text[i]) == spelled.npos)) return false;
    }
    return true;
}

}  // namespace

Catalogue::Catalogue(std::string_view po) {
    struct {
        std::string context, id, text;
        bool doubtful = false, begun = false;
    } entry;
    std::string* continued = nullptr;
    const auto finish = [&] {
        if (!entry.doubtful && !entry.text.empty() && isSound(entry.text))
            translations.emplace(entry.context.empty() ? entry.id : inContext(entry.context, entry.id), entry.text);
        entry = {};
        continued = nullptr;
    };
    while (!po.empty()) {
        const std::string_view line = po.substr(0, po.find('\n'));
        po.remove_prefix(std::min(line.size() + 1, po.size()));
        if (entry.begun && !line.starts_with('"')) finish();
        if (line.starts_with("#,") && line.find("fuzzy") != line.npos) entry.doubtful = true;
        if (line.starts_with("#~")) entry = {};
        if (line.starts_with("msgctxt ")) continued = &entry.context;
        if (line.starts_with("msgid ")) continued = &entry.id;
        if (line.starts_with("msgstr ")) continued = &entry.text, entry.begun = true;
        const std::size_t open = line.find('"');
        if (!continued || open == line.npos || line.starts_with('#')) continue;
        const std::size_t close = closingQuote(line, open);
        if (close == line.npos) entry.doubtful = true;
        *continued += line.substr(open + 1, close - open - 1);
    }
    finish();

    constexpr std::string_view field = "\nLanguage: ";
    const std::string header = "\n" + unescaped(translations[""]);
    translations.erase("");
    if (const std::size_t at = header.find(field); at != header.npos)
        code = header.substr(at + field.size(), header.find('\n', at + 1) - at - field.size());
}

std::string Catalogue::operator()(const std::string& text) const {
    const auto found = translations.find(escaped(text));
    return found == translations.end() ? text : unescaped(found->second);
}

std::string Catalogue::inJson(std::string json, std::string_view context) const {
    if (translations.empty()) return json;
    std::string out, text;
    std::size_t copied = 0;
    for (std::size_t open = json.find('"'), close; open != json.npos; open = json.find('"', close + 1)) {
        if ((close = closingQuote(json, open)) == json.npos) break;
        // Most strings are names of columns, and no text to translate is plain ASCII.
        if (std::none_of(&json[open], &json[close], [](char c) { return c & 0x80; })) continue;
        text.assign(json, open + 1, close - open - 1);
        auto found = context.empty() ? translations.end() : translations.find(inContext(context, text));
        if (found == translations.end()) found = translations.find(text);
        if (found == translations.end()) continue;
        out.append(json, copied, open + 1 - copied).append(found->second);
        copied = close;
    }
    return out.append(json, copied);
}

}  // namespace engine
