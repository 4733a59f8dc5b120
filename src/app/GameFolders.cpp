#include "app/GameFolders.h"

#include <SDL.h>

#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

std::string takeText(char* text) {
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

}  // namespace

Game::Folders gameFolders() {
    const std::string program = takeText(SDL_GetBasePath());
    Game::Folders folders;
    const bool installed = fs::exists(fs::path(program) / "res");
    folders.package = installed ? program : PROJECT_ROOT;
    folders.pictures = installed ? program + "pictures" : PROJECT_ROOT "/build/pictures";
    const char* chosen = std::getenv("GAME_DATA");
    folders.writable = chosen && *chosen ? chosen : takeText(SDL_GetPrefPath("", "kkorimaeul"));
    return folders;
}
