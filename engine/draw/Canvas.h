#pragma once

#include <memory>

#include "engine/draw/TexturePage.h"

namespace engine {

// A texture that can be drawn into, or read.
class Canvas {
public:
    explicit Canvas(std::shared_ptr<TexturePage> page);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // Between enter() and leave(), everything is drawn into the texture. leave() returns to the surface that was in use
    // before.
    void enter();
    void leave() const;

    const std::shared_ptr<TexturePage> page;

private:
    GLint before = 0;
    GLuint framebuffer = 0;
};

}  // namespace engine
