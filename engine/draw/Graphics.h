#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"

namespace engine {

// The window and everything that draws into it. If there are several, nodes use the newest: see graphics().
class Graphics {
public:
    explicit Graphics(const Window::Options& options);
    ~Graphics();

    // Call after the system has lost everything that the graphics driver held, and made a new context. Phones sometimes
    // do that to a game that comes back from the background.
    void renew();
    // Call after the window was resized. If pictures were halved for a coarser screen, loads them again in full size.
    void sharpen(double pixelsPerUnit);

    Window window;
    Textures textures;
    Renderer renderer;

private:
    Graphics* before;
};

// Returns the newest Graphics. If none has been made, as in many tests, returns one without a window.
Graphics& graphics();

}  // namespace engine
