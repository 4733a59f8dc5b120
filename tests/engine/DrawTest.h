#pragma once

#include <gmock/gmock.h>

#include <memory>

#include "engine/draw/Gl.h"
#include "engine/draw/Graphics.h"

// Draws off screen and looks at the pixels. One design unit is one pixel.
struct DrawTest : testing::Test {
    static constexpr int width = 200, height = 100;
    static constexpr engine::Color black{0, 0, 0}, white{}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};

    static void SetUpTestSuite() {
        graphics = std::make_unique<engine::Graphics>(engine::Window::Options{
            .kind = engine::Window::Kind::OffScreen, .width = width, .height = height, .visible = {width, height}});
        engine::gl.software = false;  // draw as phones do, even on a machine without a graphics card
    }
    static void TearDownTestSuite() { graphics.reset(); }

    template <class Draw>
    engine::Picture drawn(Draw&& draw, engine::Color background = black) {
        renderer.begin(graphics->window.screen(), background);
        draw();
        renderer.end();
        return graphics->window.read();
    }

    template <class ColorAt>
    static engine::Picture painted(int width, int height, ColorAt&& colorAt) {
        engine::Picture picture{width, height, {}};
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const engine::Color c = colorAt(x, y);
                picture.pixels.insert(picture.pixels.end(), {c.r, c.g, c.b, c.a});
            }
        return picture;
    }
    static engine::Frame plain(engine::Color color, int width = 10, int height = 10) {
        return graphics->textures.frame(painted(width, height, [&](int, int) { return color; }));
    }

    inline static std::unique_ptr<engine::Graphics> graphics;
    engine::Renderer& renderer = graphics->renderer;
};

// Colours may differ by 1, as drawing rounds them.
MATCHER_P(Looks, color,
          "looks like (" + testing::PrintToString(int(color.r)) + ", " + testing::PrintToString(int(color.g)) + ", " +
              testing::PrintToString(int(color.b)) + ", " + testing::PrintToString(int(color.a)) + ")") {
    *result_listener << "(" << int(arg.r) << ", " << int(arg.g) << ", " << int(arg.b) << ", " << int(arg.a) << ")";
    return std::abs(arg.r - color.r) <= 1 && std::abs(arg.g - color.g) <= 1 && std::abs(arg.b - color.b) <= 1 &&
           std::abs(arg.a - color.a) <= 1;
}
