
#include <exception>
#include <iostream>

#include "app/Game.h"
#include "app/GameFolders.h"
#include "engine/Platform.h"
#include "engine/Shell.h"
#include "engine/draw/Graphics.h"
#include "engine/text/Catalogue.h"

int main(int, char**) try {
    const std::string name = "꼬리레스토랑";
    engine::Graphics graphics({.kind = engine::Window::Kind::Shown, .title = name, .width = 1300, .height = 600});
    engine::Loop loop(graphics.window.size());
    Game game(loop, gameFolders());
    game.start();

    engine::Shell shell(graphics, loop);
    shell.setTitle(engine::translated(name));
    shell.whenInBackground = [] { engine::platform.call("EnterBackground"); };
    shell.whenInForeground = [] { engine::platform.call("BackToForeground"); };
    while (!loop.hasEnded()) try {
            shell.run();
        } catch (const std::exception& fault) {
            game.fail(fault);
        }
} catch (const std::exception& error) {
    std::cerr << error.what() << std::endl;
    return 1;
}
