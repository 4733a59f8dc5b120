#pragma once

#include <string>

#include "Sample.h"
#include "app/Game.h"
#include "engine/scene/Loop.h"

// The client without a server, with the sample player logged in, ready to show one screen. It looks the same each time.
class Stage {
public:
    struct Options {
        engine::Size screen;
        Sample::Kind sample = Sample::usual;
        bool live = false;  // with the real clock and network
    };
    explicit Stage(const Options& options);
    ~Stage();

    // Shows a screen of Screens, a scene or a layout; false if there is none of that name. Returns once the restaurant
    // behind it has been built.
    bool show(const std::string& what);

    engine::Loop loop;

private:
    // The device on which the client runs: a folder of its own. At the end, the stand-ins for clock and network, the
    // settings and the platform are reset as well.
    struct Device {
        Device();
        ~Device();
        std::string folder;
    } device;
    Game game;
};

void waitForLoading(engine::Loop& loop);

// Once the screen has opened, holds a finger on one of the widgets that have a tip. `number` counts them from 0.
void holdTipped(std::size_t number = 0);
