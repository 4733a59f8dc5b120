#include "engine/draw/Window.h"

#include <SDL.h>
#include <SDL_image.h>

#include <cmath>
#include <cstring>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/draw/Gl.h"

namespace engine {
namespace {

constexpr double designWidth = 1200, widest = 1560, lowest = 720, highest = 900;
// The room to leave for the window's frame. The desktop reports the real size only once a window is shown; all frames
// that we have met are slimmer than this.
constexpr int frameWidth = 12, frameHeight = 48;
constexpr std::uint64_t longestWait = 200;  // for the desktop, in milliseconds

// Starts SDL's video once for the whole run, whatever windows come and go: loading the graphics driver takes a good
// part of a second, and the driver doesn't clean up after itself when it is unloaded.
void startVideo(Window::Kind kind) {
    const bool started = !SDL_WasInit(SDL_INIT_VIDEO);
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");  // both ways of landscape, and never portrait
    if (started && kind == Window::Kind::OffScreen) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
            SDL_ResetHint(SDL_HINT_VIDEODRIVER);  // this build of SDL has no such driver; a hidden window will do
    }
    if (!SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(formatted("There is no display to open the game on.\n{}", SDL_GetError()));
    // Without a display, SDL may choose by itself to draw into memory, and the game would run on unseen.
    if (kind == Window::Kind::Shown && !SDL_GetHint(SDL_HINT_VIDEODRIVER) &&
        !std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen"))
        throw std::runtime_error(
            "There is no display to open the game on.\n"
            "Pictures of any screen can be taken without one: tools/shot game.png MainScene");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    if (started) SDL_GL_LoadLibrary(nullptr);
}

// Centres the window in the room that the desktop's panels leave free. Shrinks it if it doesn't fit there with its
// frame, as its size may have been saved on a larger display.
SDL_Rect placeOnDisplay(int width, int height) {
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return {0, 0, width, height};
    room.w -= frameWidth;
    room.h -= frameHeight;
    width = std::min(width, room.w);
    height = std::min(height, room.h);
    return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

// Moves the window down if its title bar is out of sight: some versions of SDL forget the frame when they place a
// window.
void keepTitleBarInSight(SDL_Window* window) {
    SDL_Rect room;
    int top, x, y;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return;
    if (SDL_GetWindowBordersSize(window, &top, nullptr, nullptr, nullptr) != 0) return;
    SDL_GetWindowPosition(window, &x, &y);
    if (y < room.y + top) SDL_SetWindowPosition(window, x, room.y + top);
}

template <class Condition>
void waitUntil(Condition isMet) {
    const std::uint64_t end = SDL_GetTicks64() + longestWait;
    while (SDL_PumpEvents(), !isMet() && SDL_GetTicks64() < end) SDL_Delay(2);
}

}  // namespace

Vec2 Screen::toDesign(Vec2 pixel) const {
    return {(pixel.x - viewport.x) * visible.width / viewport.width,
            (windowHeight - pixel.y - viewport.y) * visible.height / viewport.height};
}

Screen screenFor(int width, int height) {
    const double ratio = double(std::max(width, 1)) / std::max(height, 1);
    const Size visible = ratio > designWidth / lowest
                             ? Size{std::min(std::round(lowest * ratio), widest), lowest}
                             : Size{designWidth, std::min(std::round(designWidth / ratio), highest)};
    return fitted(visible, width, height);
}

Screen fitted(Size visible, int width, int height) {
    width = std::max(width, 1);
    height = std::max(height, 1);
    const double scale = std::min(width / visible.width, height / visible.height);
    // Rounds to whole pixels, so that texts can be aligned to them. If only one pixel is left over, the picture fills
    // that too, instead of leaving a bar.
    const auto along = [scale](double units, int pixels) {
        const double length = std::round(units * scale);
        return pixels - length < 2 ? pixels : std::max(length, 1.0);
    };
    const double w = along(visible.width, width), h = along(visible.height, height);
    return {visible, {std::floor((width - w) / 2), std::floor((height - h) / 2), w, h}, height};
}

Color Picture::at(int x, int y) const {
    const std::uint8_t* p = &pixels.at((std::size_t(y) * width + x) * 4);
    return {p[0], p[1], p[2], p[3]};
}

void Picture::turnOver() {
    const std::size_t row = std::size_t(width) * 4;
    for (std::size_t low = 0, high = height; low + 1 < high; ++low) {
        --high;
        std::swap_ranges(&pixels[low * row], &pixels[low * row] + row, &pixels[high * row]);
    }
}

bool Picture::savePng(const std::string& path) const {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.data()), width, height,
                                                              32, width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!saved) log("Picture not written: {} ({})", path, SDL_GetError());
    SDL_FreeSurface(surface);
    return saved;
}

Window::Window(const Options& options) : width(options.width), height(options.height) {
    if (options.kind != Kind::Null) {
        startVideo(options.kind);
        const Uint32 look =
            options.kind == Kind::OffScreen ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
        const SDL_Rect place =
            options.kind == Kind::Shown ? placeOnDisplay(width, height) : SDL_Rect{0, 0, width, height};
        window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h, SDL_WINDOW_OPENGL | look);
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        if (!context) {
            const std::string reason = SDL_GetError();
            if (window) SDL_DestroyWindow(window);
            throw std::runtime_error("No OpenGL ES 2: " + reason);
        }
        SDL_GL_SetSwapInterval(options.kind == Kind::Shown ? 1 : 0);
        gl.connect();
        if (options.kind == Kind::Shown) settle(options.maximized);
        SDL_GL_GetDrawableSize(window, &width, &height);
    }
    shown = options.visible == Size{} ? screenFor(width, height) : fitted(options.visible, width, height);
}

// Waits until the window has its final size. The desktop may give it another size than it asked for, and the game would
// have to start again if its shape changed later.
void Window::settle(bool maximized) {
    const auto is = [this](Uint32 state) { return (SDL_GetWindowFlags(window) & state) != 0; };
    const bool framed = SDL_GetWindowBordersSize(window, nullptr, nullptr, nullptr, nullptr) == 0;
    if (framed) waitUntil([&] { return is(SDL_WINDOW_INPUT_FOCUS); });  // desktops grant focus last
    keepTitleBarInSight(window);
    if (!maximized || is(SDL_WINDOW_MAXIMIZED)) return;
    const Size before = windowPoints();
    SDL_MaximizeWindow(window);  // not earlier, or some desktops forget the size to restore
    waitUntil([&] { return windowPoints() != before; });
    present();  // software drivers draw one more picture in the old size, which is this one
}

Window::~Window() {
    if (!window) return;
    gl.disconnect();
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}

Size Window::windowPoints() const {
    if (!window) return {double(width), double(height)};
    int w = 0, h = 0;
    SDL_GetWindowSize(window, &w, &h);
    return {double(std::max(w, 1)), double(std::max(h, 1))};
}

void Window::resized() {
    if (!window) return;
    SDL_GL_GetDrawableSize(window, &width, &height);
    shown = fitted(shown.visible, width, height);
}

void Window::renewContext() {
    if (!window) return;
    context = SDL_GL_GetCurrentContext();
    gl.connect();
}

void Window::present() {
    if (window) SDL_GL_SwapWindow(window);
}

Picture Window::read() const {
    Picture picture{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    picture.turnOver();
    for (std::size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
    return picture;
}

}  // namespace engine
