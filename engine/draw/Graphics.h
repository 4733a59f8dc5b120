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

    Window window;
    Textures textures;
    Renderer renderer;

private:
    Graphics* before;
};

// Before one is made, and in tests that make none, this is one without a window.
Graphics& graphics();

}  // namespace engine
