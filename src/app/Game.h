#pragma once

#include <exception>
#include <string>

#include "engine/scene/Loop.h"

// The client from its start to its end: reads the build's settings, connects the engine's services to the loop, loads
// the shared modules and enters the launch scene. A restart does all of it again, with nothing of the account left.
class Game {
public:
    struct Folders {
        std::string package;   // what ships
        std::string pictures;  // the painted ones
        std::string writable;  // what the player's device keeps
    };

    Game(engine::Loop& loop, const Folders& folders);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    void start();
    // Shows a fault that the game can't go on after. One in its own report is thrown again.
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
