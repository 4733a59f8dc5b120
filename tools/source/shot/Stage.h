#pragma once

#include <string>

#include "Sample.h"
#include "app/Game.h"
#include "engine/scene/Loop.h"

// The client without a server, with the sample player logged in, ready to show one screen. The same each time.
class Stage {
public:
    struct Options {
        engine::Size screen;
        Sample::Kind sample = Sample::usual;
        bool live = false;  // the device's own clock runs
    };
    explicit Stage(const Options& options);
    ~Stage();

    // A screen of Screens, a scene or a layout; false when it is none of them. Returns once the restaurant behind it is
    // built.
    bool show(const std::string& what);

    engine::Loop loop;

private:
    // What the client takes from its device.
    struct Device {
        Device();
        ~Device();
        std::string folder;
    } device;
    Game game;
};

void waitForLoading(engine::Loop& loop);

// Once the screen has opened, a finger rests on one of the things there that explain themselves.
void holdTipped(std::size_t number = 0);
