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

// The key of a text's translation for one context.
std::string inContext(std::string_view context, std::string_view text) {
    return std::string(context).append(1, '\4').append(text);
}

// Returns the place of the closing quote for the string that begins with the quote at `open`.
std::size_t closingQuote(std::string_view text, std::size_t open) {
    for (std::size_t at = open + 1; at < text.size(); ++at) {
        if (text[at] == '"') return at;
        if (text[at] == '\\') ++at;
    }
    return text.npos;
}

// The content of a quoted string, if `text` is nothing else and the content can be unescaped.
std::optional<std::string_view> quotedIn(std::string_view text) {
    const std::size_t close = text.starts_with('"') ? closingQuote(text, 0) : text.npos;
    if (close == text.npos || text.find_first_not_of(" \t\r", close + 1) != text.npos) return {};
    const std::string_view quoted = text.substr(1, close - 1);
    for (std::size_t i = 0; i < quoted.size(); ++i) {
        if (static_cast<unsigned char>(quoted[i]) < ' ') return {};
        if (quoted[i] == '\\' && spelled.find(quoted[++i]) == spelled.npos) return {};
    }
    return quoted;
}

}  // namespace

std::vector<PoEntry> readPo(std::string_view po) {
    std::vector<PoEntry> entries;
    PoEntry entry;
    std::string* part = nullptr;  // the part of the entry that a line without a keyword continues
    const auto finish = [&] {
        if (part) entries.push_back(std::move(entry));
        entry = {};
        part = nullptr;
    };
    for (std::size_t at = 0, end; at < po.size(); at = end + 1) {
        end = std::min(po.find('\n', at), po.size());
        const std::string_view line = po.substr(at, end - at), key = line.substr(0, line.find('"'));
        if (part == &entry.translation && !line.starts_with('"')) finish();
        if (line.starts_with("#,") && line.find("fuzzy") != line.npos) entry.isFuzzy = true;
        if (line.starts_with("#~")) entry = {}, part = nullptr;  // an obsolete entry
        if (line.starts_with('#') || line.find_first_not_of(" \t\r") == line.npos) continue;

        std::string* const named = key == "msgctxt "  ? &entry.context
                                   : key == "msgid "  ? &entry.text
                                   : key == "msgstr " ? &entry.translation
                                                      : nullptr;
        if (named) part = named;
        if (named == &entry.translation) entry.place = at;
        if (!part || (!named && !key.empty()))
            entries.push_back({.fault = at});  // the line belongs to no entry
        else if (const auto quoted = quotedIn(line.substr(key.size())))
            part->append(*quoted);
        else
            entry.fault = entry.fault.value_or(at);
    }
    finish();
    return entries;
}

Catalogue::Catalogue(std::string_view po) {
    for (PoEntry& entry : readPo(po)) {
        if (entry.isFuzzy || entry.fault || entry.translation.empty()) continue;
        translations.emplace(entry.context.empty() ? entry.text : inContext(entry.context, entry.text),
                             std::move(entry.translation));
    }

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
