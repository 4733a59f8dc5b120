#include "engine/draw/Graphics.h"

#include <memory>

namespace engine {
namespace {

Graphics* live = nullptr;

}  // namespace

Graphics::Graphics(const Window::Options& options)
    : window(options), textures(window.screen().pixelsPerUnit()), renderer(textures), before(live) {
    live = this;
}

Graphics::~Graphics() { live = before; }

Graphics& graphics() {
    if (!live) {
        static Graphics windowless{Window::Options{}};
        live = &windowless;
    }
    return *live;
}

}  // namespace engine
