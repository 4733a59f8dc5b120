#include "app/GameFolders.h"

#include <SDL.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "engine/net/Http.h"

namespace fs = std::filesystem;

namespace {

std::string environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::string takeText(char* text) {
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

// Returns the folder with the game's files. An installed program is directly in that folder. A program built from
// source is somewhere below it.
fs::path rootOf(const fs::path& program) {
    fs::path folder = program;
    while (!fs::exists(folder / "res/build.json")) {
        if (folder == folder.parent_path())
            throw std::runtime_error("the game's files are missing: no res/build.json in or above " + program.string());
        folder = folder.parent_path();
    }
    return folder;
}

}  // namespace

std::string folderOfServer(std::string_view services) {
    if (const auto scheme = services.find("://"); scheme != services.npos) services.remove_prefix(scheme + 3);
    const bool isHere = engine::Http::mayAsk("http://" + std::string(services));  // http is for this machine only
    if (services.empty() || isHere) return "";
    while (services.ends_with('/')) services.remove_suffix(1);
    std::string name = "server@";
    for (const unsigned char letter : services)
        name += std::isalnum(letter) || letter == '.' || letter == '-' ? static_cast<char>(std::tolower(letter)) : '_';
    return name;
}

Game::Folders gameFolders() {
    const fs::path program = fs::path(takeText(SDL_GetBasePath())).parent_path();
    const fs::path root = rootOf(program);
    Game::Folders folders;
    folders.package = root;
    folders.pictures = root / (root == program ? "pictures" : "build/pictures");
    const std::string chosen = environment("GAME_DATA");
    const fs::path data = chosen.empty() ? takeText(SDL_GetPrefPath("", "kkorimaeul")) : chosen;
    folders.writable = data / folderOfServer(environment("GAME_SERVICES"));
    return folders;
}
