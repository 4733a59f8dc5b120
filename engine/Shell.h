#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Geometry.h"

namespace engine {

class Graphics;
class Loop;

// Runs the loop in a window: hands it what mouse, fingers and keyboard do, and shows a picture a frame, 60 a
// second at most. While the window is hidden or minimised the game goes on, and nothing is drawn.
// In the background it is silent.
class Shell {
public:
    // The screen of a loop that begins in this window now. The loop keeps it; the window may be resized.
    static Size screenIn(const Graphics& graphics);

    Shell(Graphics& graphics, Loop& loop);
    ~Shell();

    void setTitle(const std::string& title);

    // Until the loop has ended or the window is closed.
    void run();

    // A minimised window is in the background; one without the focus is not. The system may report a change twice.
    std::function<void()> whenInBackground, whenInForeground;
    // The player has let go of the window's edge.
    std::function<void()> whenResized;

private:
    struct Events;
    std::unique_ptr<Events> events;
    Graphics& graphics;
    Loop& loop;
};

}  // namespace engine
