#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Geometry.h"

namespace engine {

class Graphics;
class Loop;

// Runs the loop in a window: passes on the input from mouse, fingers and keyboard, and draws up to 60 frames a second.
// While the window is hidden or minimised, the game goes on, but nothing is drawn. In the background it is silent.
class Shell {
public:
    // The screen size for a loop that starts in this window now. The loop keeps this size, even if the window is
    // resized.
    static Size screenIn(const Graphics& graphics);

    Shell(Graphics& graphics, Loop& loop);
    ~Shell();

    void setTitle(const std::string& title);

    // Returns when the loop has ended or the window is closed.
    void run();

    // Called when the game goes to the background, and when it comes back. A minimised window is in the background; one
    // without the focus is not. The system may report a change twice.
    std::function<void()> whenInBackground, whenInForeground;
    // Called when the window has kept its new size for a moment.
    std::function<void()> whenResized;

private:
    struct Events;
    std::unique_ptr<Events> events;
    Graphics& graphics;
    Loop& loop;
};

}  // namespace engine
