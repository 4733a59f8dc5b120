#include "FileCheck.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <pugixml.hpp>
#include <regex>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/animation/Rig.h"
#include "engine/draw/Decoding.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/ui/Layout.h"

using namespace engine;

namespace {

struct File {
    const std::string name, content;

    bool is(std::initializer_list<std::string_view> endings) const {
        return std::ranges::any_of(endings, [this](std::string_view ending) { return name.ends_with(ending); });
    }
    [[noreturn]] void refuse(std::size_t place, const std::string& why) const {
        const auto end = content.begin() + std::ptrdiff_t(std::min(place, content.size()));
        throw std::runtime_error(formatted("{}:{}: {}", name, 1 + std::count(content.begin(), end, '\n'), why));
    }
    void require(bool isSound, const char* why) const {
        if (!isSound) throw std::runtime_error(name + " " + why);
    }
};

// The whole of it, as the game does before it is heard.
bool isSound(const std::string& content) {
    static const bool isOpen = Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 4096) == 0;
    if (!isOpen) throw std::runtime_error("sounds cannot be tried here: " + std::string(Mix_GetError()));
    const std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)> decoded(
        Mix_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1), Mix_FreeChunk);
    return decoded && decoded->alen > 0;
}

void requireJson(const File& file) try {
    static_cast<void>(nlohmann::json::parse(file.content));
    if (!file.is({".rig", ".ExportJson"})) return;
    const Value figure = fromJson(file.content).value_or(Value());
    if (figure["rig"].isAbsent()) const Rig moves(figure);
} catch (const nlohmann::json::parse_error& error) {
    file.refuse(error.byte, "is no sound JSON");
} catch (const std::runtime_error& error) {
    throw std::runtime_error(file.name + ": " + error.what());
}

void requireXml(const File& file) {
    pugi::xml_document document;
    const auto result = document.load_buffer(file.content.data(), file.content.size());
    if (!result) file.refuse(std::size_t(result.offset), result.description());
}

// What stands between the quotes that begin the text, when the game can read it and nothing follows.
std::optional<std::string_view> quotedIn(std::string_view text) {
    if (!text.starts_with('"')) return {};
    for (std::size_t at = 1; at < text.size() && static_cast<unsigned char>(text[at]) >= ' '; ++at) {
        if (text[at] == '"')
            return text.find_first_not_of(" \t\r", at + 1) == text.npos ? std::optional(text.substr(1, at - 1))
                                                                        : std::nullopt;
        if (text[at] == '\\' && (++at == text.size() || std::string_view("nt\"\\").find(text[at]) == text.npos))
            return {};
    }
    return {};
}

// The places for values and the marks of colours, in their order.
std::vector<std::string> marksIn(const std::string& text) {
    static const std::regex mark(R"(%[-+0-9.]*[dsf%]|\{\}|\[[A-Z]+\d*\]|</?c\b[^>]*>)");
    return {std::sregex_token_iterator(text.begin(), text.end(), mark), {}};
}

// The game leaves out what it can't read, and a value without a place.
void requireCatalogue(const File& file) {
    struct {
        std::string context, text, translation;
        std::size_t place = 0;  // of the translation
        bool isOpen = false;
    } entry;
    std::string* part = nullptr;
    const auto finish = [&] {
        const bool isUsed = !entry.isOpen && !entry.text.empty() && !entry.translation.empty();
        if (isUsed && marksIn(entry.text) != marksIn(entry.translation))
            file.refuse(entry.place, "the places for values differ from those of the text");
        entry = {};
        part = nullptr;
    };
    const std::string_view content = file.content;
    for (std::size_t at = 0, end; at < content.size(); at = end + 1) {
        end = std::min(content.find('\n', at), content.size());
        const std::string_view line = content.substr(at, end - at);
        const std::string_view key = line.substr(0, line.find('"'));
        if (part == &entry.translation && !key.empty()) finish();
        if (line.starts_with("#,") && line.find("fuzzy") != line.npos) entry.isOpen = true;
        if (line.starts_with('#') || line.find_first_not_of(" \t\r") == line.npos) continue;
        if (key == "msgstr ") entry.place = at;
        if (!key.empty())
            part = key == "msgctxt "  ? &entry.context
                   : key == "msgid "  ? &entry.text
                   : key == "msgstr " ? &entry.translation
                                      : nullptr;
        const auto quoted = quotedIn(line.substr(key.size()));
        if (!part || !quoted) file.refuse(at, "the game cannot read this line");
        part->append(*quoted);
    }
    finish();
}

void requireWholeFile(const File& file) {
    if (file.is({".png", ".jpg"})) file.require(!decodePicture(file.content).bytes.empty(), "is no sound picture");
    if (file.is({".mp3", ".wav", ".ogg"})) file.require(isSound(file.content), "is no sound that the game can play");
    if (file.is({".json", ".rig", ".ExportJson"})) requireJson(file);
    if (file.is({".xml", ".plist", ".tmx"})) requireXml(file);
    if (file.is({".po"})) requireCatalogue(file);
}

}  // namespace

void fileCheck::requireWhole(const std::string& root, const std::vector<std::string>& names) {
    for (const auto& name : names) requireWholeFile({name, files.read(root + "/" + name)});
}

void fileCheck::requireComplete(const std::vector<std::string>& names) {
    constexpr std::string_view folder = "res/layouts/", ending = ".xml", missing = "Picture missing: ";
    for (const auto& name : names) {
        if (!name.starts_with(folder) || !name.ends_with(ending)) continue;
        const LogCapture complaints;
        layouts.build(name.substr(folder.size(), name.size() - folder.size() - ending.size()));
        if (complaints.lines.empty()) continue;
        const File file{name, files.read(name)};
        const std::string& complaint = complaints.lines.front();
        if (!complaint.starts_with(missing)) throw std::runtime_error(name + ": " + complaint);
        const std::string picture = complaint.substr(missing.size());
        file.refuse(file.content.find(picture), "there is no picture " + picture);
    }
}
