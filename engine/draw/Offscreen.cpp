// What the renderer draws into textures: captures, blurs and frosted glass.
#include <tuple>

#include "engine/draw/Batching.h"

namespace engine {
namespace {

// For the blurred picture behind frosted glass. Each of its pixels covers `frostGrain` design units, `frostBlur` is the
// deviation of the blur in such pixels, and the picture is used for `frostFrames` frames.
constexpr double frostGrain = 4, frostBlur = 2.0;
constexpr int frostFrames = 4;

constexpr const char* blurText = R"(
varying vec2 uv;
uniform sampler2D picture;
uniform vec2 reach;
uniform vec4 area;
void main() {
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int i = -8; i <= 8; ++i) {
        float weight = exp(-float(i * i) / 18.0);
        sum += weight * texture2D(picture, clamp(uv + float(i) * reach, area.xy, area.zw));
        weights += weight;
    }
    gl_FragColor = sum / weights;
}
)";

}  // namespace

Frame Renderer::capture(Size visible, double pixelsPerUnit, const std::function<void()>& draw) {
    Impl& r = *impl;
    r.flush();
    while (!r.textures.receive(1)) {  // a picture that is missing now would stay missing in the capture
    }
    const Screen screen = r.screen;
    const auto clips = r.clips;
    const auto planes = r.planes;
    const bool keeping = std::exchange(r.keeping, false);

    const int width = std::max(1, int(std::lround(visible.width * pixelsPerUnit)));
    const int height = std::max(1, int(std::lround(visible.height * pixelsPerUnit)));
    const auto page = std::make_shared<TexturePage>(width, height, nullptr);
    Canvas canvas(page);
    canvas.enter();
    r.aimAndEmpty(Impl::screenOf(*page, visible), {0, 0, 0, 0}, 0);
    draw();
    r.flush();
    canvas.leave();
    r.screen = screen;
    r.clips = clips;
    r.planes = planes;
    r.keeping = keeping;
    r.viewport();
    return Impl::wholeOf(page, visible);
}

Picture Renderer::read(const Frame& frame) const {
    if (!frame) return {};
    const TexturePlace& place = *frame.place;
    const TexturePage& page = *place.page;
    const auto pixel = [](float share, int length) { return int(std::lround(share * float(length))); };
    const int x = pixel(place.across(frame.left), page.width),
              low = pixel(place.down(std::min(frame.top, frame.bottom)), page.height);
    const int width = pixel(place.across(frame.right), page.width) - x,
              height = pixel(place.down(std::max(frame.top, frame.bottom)), page.height) - low;
    Picture picture{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
    Canvas canvas(frame.place->page);
    canvas.enter();
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.ReadPixels(x, low, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    canvas.leave();
    if (frame.top > frame.bottom) picture.turnOver();
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
        std::uint8_t* p = &picture.pixels[i];
        for (int part = 0; part < 3 && p[3] > 0; ++part) p[part] = std::uint8_t(std::min(255, p[part] * 255 / p[3]));
    }
    return picture;
}

Frame Renderer::blurred(const Frame& frame, double strength) {
    if (!frame) return {};
    const auto pass = [&](const Frame& from, bool vertical) {
        const Effect effect = impl->blurring(from, strength, vertical);
        const TexturePlace& place = *from.place;
        const double pixelsPerUnit =
            (place.across(from.right) - place.across(from.left)) * place.page->width / from.size().width;
        return capture(from.size(), pixelsPerUnit, [&] { impl->fillScreen(from, effect.program ? &effect : nullptr); });
    };
    return pass(pass(frame, true), false);
}

void Renderer::beginFrost() {
    Impl& r = *impl;
    r.flush();
    r.prepareFrost();
    r.beyondFrost = {r.screen, std::exchange(r.keeping, false)};
    r.frost->seen.enter();
    r.aimAndEmpty(r.frost->screen, {0, 0, 0, 255}, 1);
}

std::uint64_t Renderer::endFrost() {
    Impl& r = *impl;
    Impl::Frost& frost = *r.frost;
    r.flush();
    const auto pass = [&r](const Frame& from, Effect& through) {
        std::swap(r.effect, through);  // a copy would allocate
        r.fillScreen(from, r.effect.program ? &r.effect : nullptr);
        std::swap(r.effect, through);
    };
    frost.between.enter();
    pass(frost.picture, frost.down);
    frost.between.leave();
    pass(frost.halfBlurred, frost.across);
    frost.seen.leave();
    frost.seen.page->revise();
    std::tie(r.screen, r.keeping) = *std::exchange(r.beyondFrost, std::nullopt);
    r.viewport();
    r.frostAge = 0;
    return ++r.frostTicket;
}

bool Renderer::keepsFrost(std::uint64_t ticket) const {
    return impl->frost && ticket == impl->frostTicket && impl->frostAge < frostFrames;
}

void Renderer::frost() { impl->fillScreen(impl->frost->picture); }

Screen Renderer::Impl::screenOf(const TexturePage& page, Size visible) {
    return {visible, {0, 0, double(page.width), double(page.height)}, page.height};
}

Frame Renderer::Impl::wholeOf(const std::shared_ptr<TexturePage>& page, Size size) {
    Frame frame;
    frame.place = std::make_shared<TexturePlace>();
    frame.place->settle(page, *page->take(page->width, page->height), 0);
    std::swap(frame.top, frame.bottom);  // the driver keeps the lowest row first
    frame.original = size;
    return frame;
}

// One of the two passes of a Gaussian blur; `strength` is its deviation in the frame's units.
Effect Renderer::Impl::blurring(const Frame& from, double strength, bool vertical) {
    constexpr double deviation = 3;  // of the weights in `blurText`, in steps
    if (!blur) blur = Program::compile("blur", vertexText, blurText);
    const TexturePlace& place = *from.place;
    const TexturePage& page = *place.page;
    const float left = place.across(from.left), right = place.across(from.right),
                low = place.down(std::min(from.top, from.bottom)), high = place.down(std::max(from.top, from.bottom));
    const float step = float(strength / deviation);
    const float perX = (right - left) / float(from.size().width), perY = (high - low) / float(from.size().height);
    const float halfX = 0.5f / float(page.width), halfY = 0.5f / float(page.height);
    return {blur,
            {{"reach", {vertical ? 0 : step * perX, vertical ? step * perY : 0}},
             {"area", {left + halfX, low + halfY, right - halfX, high - halfY}}}};
}

void Renderer::Impl::prepareFrost() {
    const Size size = screen.visible;
    if (frost && frost->screen.visible == size) return;
    const auto page = [&] {
        return std::make_shared<TexturePage>(int(std::ceil(size.width / frostGrain)),
                                             int(std::ceil(size.height / frostGrain)), nullptr);
    };
    frost.reset(new Frost{Canvas(page()), Canvas(page()), {}, {}, {}, {}, {}});
    frost->picture = wholeOf(frost->seen.page, size);
    frost->halfBlurred = wholeOf(frost->between.page, size);
    frost->screen = screenOf(*frost->seen.page, size);
    frost->down = blurring(frost->picture, frostBlur * frostGrain, true);
    frost->across = blurring(frost->halfBlurred, frostBlur * frostGrain, false);
}

}  // namespace engine
