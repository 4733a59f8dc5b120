#pragma once

#include <exception>
#include <string>

#include "engine/scene/Loop.h"

// The client from its start to its end: reads the build's settings, connects the engine's services to the loop, loads
// the shared modules and enters the launch scene. A restart does all of it again, with nothing of the account left.
class Game {
public:
    struct Folders {
        std::string package;   // the files that ship with the game
        std::string pictures;  // the pictures that the build paints
        std::string writable;  // the files that the game keeps on the player's device
    };

    Game(engine::Loop& loop, const Folders& folders);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    void start();
    // Shows a fault that the game can't recover from. Throws if another fault follows while the first one is shown.
    void fail(const std::exception& fault);
    // Loads the shared modules without entering a scene, for tools and tests.
    void loadModules();

private:
    void readSettings();
    void loadShared();
    void unloadShared();
    void speakEdition();
    void restart();
    void clear();

    engine::Loop& loop;
    std::string package;
    bool failed = false;
};
