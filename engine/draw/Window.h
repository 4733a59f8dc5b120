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
    // From a window pixel (y down, as the system reports it) to design units. Below 0 or above the size in the bars.
    Vec2 toDesign(Vec2 pixel) const;

    int windowHeight = 800;
};

// 1200 wide and 720 to 900 high; windows wider than 5:3 keep 720 and show up to 1560 at the sides.
Screen screenFor(int width, int height);
// The same for a size already settled: the game asks once, so a window resized later only gets other bars.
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
        int width = 1200, height = 800;  // of the surface, in pixels; less where the display has no room for it
        Size visible{};                  // empty: screenFor decides
        bool maximized = false;          // and shrinks back to that size
    };

    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    const Screen& screen() const { return shown; }
    Size size() const { return shown.visible; }
    Size windowPoints() const;  // its size as the system counts, of which a dense display has fewer than pixels

    void resized();       // call after the system changed the window's size
    void renewContext();  // call after the system made a new one in place of one that was lost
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
