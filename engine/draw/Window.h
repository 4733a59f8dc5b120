#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Geometry.h"

struct SDL_Window;

namespace engine {

// What a window shows: `visible` design units, drawn into `viewport`, with black bars around it.
struct Screen {
    Size visible{1200, 800};
    Rect viewport{0, 0, 1200, 800};  // in pixels of the window, y up

    double pixelsPerUnit() const { return viewport.width / visible.width; }
    // Converts a window pixel (y down, as the system reports it) to design units. A point in the bars gets a value
    // below 0 or above the visible size.
    Vec2 toDesign(Vec2 pixel) const;

    int windowHeight = 800;
};

// A window shows 1200 units in width and 720 to 900 in height. If it is wider than 5:3, it shows 720 in height and up
// to 1560 in width.
Screen screenFor(int width, int height);
// Like screenFor(), but for a `visible` size that is already settled. A running game keeps its size, so resizing its
// window only changes the bars.
Screen fitted(Size visible, int width, int height);

// A picture in memory: four bytes a pixel (r, g, b, a), top row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    Color at(int x, int y) const;  // y down from the top
    void turnOver();               // the top row becomes the lowest
    bool savePng(const std::string& path) const;
};

// The window, or a surface off screen, with its OpenGL ES 2 context.
class Window {
public:
    enum class Kind {
        Shown,
        OffScreen,  // needs no display; read() gives the picture
        Null,       // no surface and no context: all drawing is empty
    };
    struct Options {
        Kind kind = Kind::Null;
        std::string title = "";
        int width = 1200, height = 800;  // in the units of windowPoints(); less if the display has no room
        Size visible{};                  // empty: screenFor decides
        bool maximized = false;          // `width` and `height` are then its size when restored
    };

    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    const Screen& screen() const { return shown; }
    Size size() const { return shown.visible; }
    Size windowPoints() const;  // its size in the system's units; on a dense display, each has several pixels

    void resized();       // call after the system changed the window's size
    void renewContext();  // call after the system has replaced a lost context
    void present();
    Picture read() const;  // what has been drawn since the last present(), bars included
    SDL_Window* handle() const { return window; }

private:
    void settle(bool maximized);

    Screen shown;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    int width = 0, height = 0;
};

}  // namespace engine
