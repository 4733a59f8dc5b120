#include "engine/draw/Graphics.h"

#include <memory>

namespace engine {
namespace {

constexpr double longestWait = 2;  // seconds to wait for all pictures, so that they don't pop up one by one

Graphics* live = nullptr;

}  // namespace

Graphics::Graphics(const Window::Options& options)
    : window(options), textures(window.screen().pixelsPerUnit()), renderer(textures), before(live) {
    live = this;
}

Graphics::~Graphics() { live = before; }

void Graphics::renew() {
    window.renewContext();
    textures.renew(window.screen().pixelsPerUnit());
    renderer.renew();
    textures.receive(longestWait);
}

void Graphics::sharpen(double pixelsPerUnit) {
    if (!textures.areTooCoarse(pixelsPerUnit)) return;
    textures.renew(pixelsPerUnit);
    textures.receive(longestWait);
}

Graphics& graphics() {
    if (!live) {
        static Graphics windowless{Window::Options{}};
        live = &windowless;
    }
    return *live;
}

}  // namespace engine
