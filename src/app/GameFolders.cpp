#include "app/GameFolders.h"

#include <SDL.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

std::string takeText(char* text) {
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

// The folder with the game's files: an installed program stands in it, one that was built here somewhere below.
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

Game::Folders gameFolders() {
    const fs::path program = fs::path(takeText(SDL_GetBasePath())).parent_path();
    const fs::path root = rootOf(program);
    Game::Folders folders;
    folders.package = root;
    folders.pictures = root / (root == program ? "pictures" : "build/pictures");
    const char* chosen = std::getenv("GAME_DATA");
    folders.writable = chosen && *chosen ? chosen : takeText(SDL_GetPrefPath("", "kkorimaeul"));
    return folders;
}
