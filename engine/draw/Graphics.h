#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"

namespace engine {

// The window and everything that draws into it. One lives at a time; graphics() is how nodes reach it.
class Graphics {
public:
    explicit Graphics(const Window::Options& options);
    ~Graphics();

    Window window;
    Textures textures;
    Renderer renderer;
};

// The one that lives. Before the first is made, and in tests that make none, it is one without a window.
Graphics& graphics();

}  // namespace engine
