#include "FileCheck.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <memory>
#include <pugixml.hpp>
#include <regex>
#include <stdexcept>

#include "Marks.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/animation/Rig.h"
#include "engine/draw/Decoding.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/text/Catalogue.h"
#include "engine/text/Readable.h"
#include "engine/ui/Layout.h"

using namespace engine;

namespace {

struct File {
    const std::string name, content{};

    bool is(std::initializer_list<std::string_view> endings) const {
        return std::ranges::any_of(endings, [this](std::string_view ending) { return name.ends_with(ending); });
    }
    bool isPicture() const { return is({".png", ".jpg"}); }
    [[noreturn]] void refuse(std::size_t place, const std::string& why) const {
        engine::refuse(name, content, place, why);
    }
    void require(bool isSound, const char* why) const {
        if (!isSound) throw std::runtime_error(name + " " + why);
    }
};

// Decodes the whole sound, as the game does before it plays it.
bool isSound(const std::string& content) {
    static const bool isOpen = Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 4096) == 0;
    if (!isOpen) throw std::runtime_error("sounds cannot be tried here: " + std::string(Mix_GetError()));
    const std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)> decoded(
        Mix_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1), Mix_FreeChunk);
    return decoded && decoded->alen > 0;
}

void requireFigure(const File& file) try {
    const Value figure = fromJson(file.content).value_or(Value());
    if (figure["rig"].isAbsent()) const Rig moves(figure);
} catch (const std::runtime_error& error) {
    throw std::runtime_error(file.name + ": " + error.what());
}

void requireXml(const File& file) {
    pugi::xml_document document;
    const auto result = document.load_buffer(file.content.data(), file.content.size());
    if (!result) file.refuse(std::size_t(result.offset), result.description());
}

std::vector<std::string> marksIn(const std::string& text) {
    static const std::regex mark(marks);
    return {std::sregex_token_iterator(text.begin(), text.end(), mark), {}};
}

// A translation must have the same placeholders and colour tags as its text. The game leaves out a value that has no
// placeholder.
void requireCatalogue(const File& file) {
    for (const PoEntry& entry : readPo(file.content)) {
        if (entry.isFuzzy || entry.text.empty() || entry.translation.empty()) continue;
        if (marksIn(entry.text) != marksIn(entry.translation))
            file.refuse(entry.place, "the places for values differ from those of the text");
    }
}

// The game shows a new picture at the size of the painted one that it replaces, so both need the same shape.
void requireFitting(const File& file, double width, double height) {
    const auto painted = paintedHead(file.name);
    if (!painted) return;
    const double unlike = std::abs(height - width * painted->height / painted->width);
    if (unlike > std::max(1.0, height / 50) || width > 2.0 * painted->width)
        throw std::runtime_error(
            formatted("{} has {} x {} pixels, and replaces a picture of {} x {}: keep its shape, "
                      "and at most twice its size",
                      file.name, width, height, painted->width, painted->height));
}

void requirePicture(const File& file) {
    const auto head = pngHead(file.content);  // the size is checked before the pixels fill the memory
    file.require(head || !file.content.starts_with("\x89PNG"), "is no sound picture, or far too large");
    if (head) requireFitting(file, head->width, head->height);
    const Pixels pixels = decodePicture(file.content);
    file.require(!pixels.bytes.empty(), "is no sound picture");
    requireFitting(file, pixels.width, pixels.height);
}

// With a negative price, a purchase would pay the buyer.
void requirePrices(const File& file) {
    static const std::regex belowZero(R"((price|cost|num)\d*"(,\s*"value"\s*:\s*"|\s*:\s*)-\d)");
    if (std::smatch found; std::regex_search(file.content, found, belowZero))
        file.refuse(std::size_t(found.position()), "a price or number below 0");
}

void requireWholeFile(const File& file) {
    requireReadable(file.name, file.content);
    if (file.isPicture()) requirePicture(file);
    if (file.is({".mp3", ".wav", ".ogg"})) file.require(isSound(file.content), "is no sound that the game can play");
    if (file.is({".rig", ".ExportJson"})) requireFigure(file);
    if (file.is({".json"})) requirePrices(file);
    if (file.is({".xml", ".plist", ".tmx"})) requireXml(file);
    if (file.is({".po"})) requireCatalogue(file);
}

}  // namespace

void fileCheck::requireWhole(const std::string& root, const std::vector<std::string>& names) {
    for (const auto& name : names) requireWholeFile({name, files.read(root + "/" + name)});
}

void fileCheck::requireShown(const std::string& root, const std::string& release,
                             const std::vector<std::string>& names) {
    std::vector<std::string> news;
    for (const auto& name : names) {
        if (!File{name}.isPicture()) news.push_back(files.read(root + "/" + name));
    }
    for (const auto& name : names) {
        if (!File{name}.isPicture() || files.exists(release + "/" + name)) continue;
        const std::string called = std::filesystem::path(name).stem();
        const auto isNamedIn = [&](const std::string& text) { return text.find(called) != text.npos; };
        const bool isPainted = paintedHead(name) && !name.starts_with("res/edition/");
        File{name}.require(isPainted || std::ranges::any_of(news, isNamedIn),
                           "replaces no picture, and nothing new names it");
    }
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
