#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"

namespace engine {

// The window and everything that draws into it. The newest is the one that graphics() gives to nodes.
class Graphics {
public:
    explicit Graphics(const Window::Options& options);
    ~Graphics();

    // The system has lost all that the graphics driver was given, and made a new context: phones do so now and then to
    // a game that comes back from the background.
    void renew();
    // The window shows more pixels than the pictures were made small for.
    void sharpen(double pixelsPerUnit);

    Window window;
    Textures textures;
    Renderer renderer;

private:
    Graphics* before;
};

// Before one is made, and in tests that make none, this is one without a window.
Graphics& graphics();

}  // namespace engine
