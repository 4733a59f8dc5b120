#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <exception>
#include <iostream>

#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/net/NetEngine.h"
#include "engine/Platform.h"
#include "engine/Shell.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/text/Catalogue.h"

using namespace engine;

namespace {

constexpr const char* name = "꼬리레스토랑";
constexpr Size firstWindow{1440, 900}, leastWindow{480, 320};
constexpr double sameShape = 16;  // units; slimmer bars beside the picture aren't worth a restart

// ---- the window opens as the player left it ----

Window::Options windowAsLeft() {
    const auto length = [](const char* key, double first, double least) {
        return std::max(int(least), settings.getInteger(key, int(first)));
    };
    return {.kind = Window::Kind::Shown,
            .title = name,
            .width = length("window_width", firstWindow.width, leastWindow.width),
            .height = length("window_height", firstWindow.height, leastWindow.height),
            .maximized = settings.getTruth("window_maximized")};
}

void remember(const Window& window) {
    const bool maximized = SDL_GetWindowFlags(window.handle()) & SDL_WINDOW_MAXIMIZED;
    settings.set("window_maximized", maximized);
    if (maximized) return;  // keeps the stored size, to which the window shrinks back
    const Size size = window.windowPoints();
    settings.set("window_width", size.width);
    settings.set("window_height", size.height);
}

// ---- the game takes the shape of the window ----

bool isOnTitle(const Loop& loop) {
    // Not once the login has begun: a restart would lose what the player has typed.
    return loop.scene() && loop.scene()->child("LaunchScene") && !NetEngine->isNetConnected();
}

bool suits(Size screen, const Graphics& graphics) {
    const Size wanted = Shell::screenIn(graphics);
    return std::abs(wanted.width - screen.width) + std::abs(wanted.height - screen.height) < sameShape;
}

// Runs the game. False if it has to start again, because the window got another shape during the title screen.
bool play(Graphics& graphics, const Game::Folders& folders) {
    Loop loop(Shell::screenIn(graphics));
    Game game(loop, folders);
    game.start();

    bool outgrown = false;
    Shell shell(graphics, loop);
    shell.setTitle(translated(name));
    shell.whenInBackground = [] { platform.call("EnterBackground"); };
    shell.whenInForeground = [] { platform.call("BackToForeground"); };
    shell.whenResized = [&] {
        remember(graphics.window);
        outgrown = isOnTitle(loop) && !suits(loop.screenSize(), graphics);
        if (outgrown) loop.end();
    };
    while (!loop.hasEnded()) try {
            shell.run();
        } catch (const std::exception& fault) {
            game.fail(fault);
        }
    return !outgrown;
}

// If the display disappears, its library calls exit() in the middle of a frame. The game's objects are in use then and
// must not be destroyed, so the program ends at once. Everything worth keeping has been saved.
void endStanding() {
    if (Loop::current()) std::_Exit(EXIT_FAILURE);
}

}  // namespace

int main(int, char**) try {
    std::atexit(endStanding);
    const Game::Folders folders = gameFolders();
    files = Files(folders.package, folders.writable);
    settings.open(files.writablePath() + "settings.json");
    Graphics graphics(windowAsLeft());
    while (!play(graphics, folders)) {
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << std::endl;
    return 1;
}
