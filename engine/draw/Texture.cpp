#include "engine/draw/Texture.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>

#include "engine/Log.h"
#include "engine/draw/TexturePage.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"

namespace engine {
namespace {

constexpr int pageSize = 2048;
constexpr double largestSide = 16384;
constexpr int largestShared = pageSize * pageSize / 6;  // in pixels: a backdrop would waste most of a page

void premultiply(std::uint8_t* pixel, std::size_t count) {
    for (std::uint8_t* const end = pixel + count * 4; pixel != end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 255) continue;
        for (int i = 0; i < 3; ++i) {
            const unsigned product = pixel[i] * alpha + 128;
            pixel[i] = std::uint8_t((product + (product >> 8)) >> 8);
        }
    }
}

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

Surface decode(const std::string& bytes) {
    Surface surface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    return surface;
}

// The size alone, from the file's head: all that counts while there is no window to draw in.
Size pngSize(std::string_view bytes) {
    if (bytes.size() < 45 || !bytes.starts_with("\x89PNG\r\n\x1a\n") || bytes.substr(12, 4) != "IHDR") return {};
    const auto number = [&](std::size_t at) {
        double value = 0;
        for (std::size_t i = at; i < at + 4; ++i) value = value * 256 + std::uint8_t(bytes[i]);
        return value;
    };
    const Size size{number(16), number(20)};
    return std::max(size.width, size.height) <= largestSide ? size : Size{};
}

}  // namespace

TexturePage::TexturePage(int width, int height, const void* pixels)
    : width(width), height(height), context(gl.context), empty{{0, 0, width, height}} {
    gl.GenTextures(1, &texture);
    gl.BindTexture(GL_TEXTURE_2D, texture);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

TexturePage::~TexturePage() {
    if (context == gl.context) gl.DeleteTextures(1, &texture);
}

// The tightest empty area is cut in two straight lines; what is left over stays whole along its longer side.
std::optional<TexturePage::Area> TexturePage::take(int w, int h) {
    std::size_t best = empty.size();
    int least = pageSize + 1;
    for (std::size_t i = 0; i < empty.size(); ++i) {
        const int over = std::min(empty[i].width - w, empty[i].height - h);
        if (over < 0 || over >= least) continue;
        least = over;
        best = i;
        if (over == 0) break;
    }
    if (best == empty.size()) return std::nullopt;
    const Area area = empty[best];
    empty[best] = empty.back();
    empty.pop_back();
    const int right = area.width - w, above = area.height - h;
    const bool tall = right > above;
    if (right > 0) empty.push_back({area.x + w, area.y, right, tall ? area.height : h});
    if (above > 0) empty.push_back({area.x, area.y + h, tall ? w : area.width, above});
    ++taken;
    return Area{area.x, area.y, w, h};
}

void TexturePage::giveBack(Area area) {
    if (--taken <= 0) {
        empty = {{0, 0, width, height}};
        return;
    }
    // Grown together with neighbours of the same length, so that larger pictures find room again.
    for (std::size_t i = 0; i < empty.size();) {
        const Area other = empty[i];
        const bool beside = other.y == area.y && other.height == area.height &&
                            (other.x + other.width == area.x || area.x + area.width == other.x);
        const bool stacked = other.x == area.x && other.width == area.width &&
                             (other.y + other.height == area.y || area.y + area.height == other.y);
        if (!beside && !stacked) {
            ++i;
            continue;
        }
        area = {std::min(area.x, other.x), std::min(area.y, other.y), beside ? area.width + other.width : area.width,
                stacked ? area.height + other.height : area.height};
        empty[i] = empty.back();
        empty.pop_back();
        i = 0;
    }
    empty.push_back(area);
}

// The edges are repeated around the picture, so that smoothing never mixes in a neighbour.
void TexturePage::fill(Area area, const std::uint8_t* pixels) {
    const int w = area.width, h = area.height;
    const std::size_t row = std::size_t(w - 2) * 4;
    padded.resize(std::size_t(w) * h * 4);
    for (int y = 0; y < h; ++y) {
        const std::uint8_t* from = pixels + std::clamp(y - 1, 0, h - 3) * row;
        std::uint8_t* to = &padded[std::size_t(y) * w * 4];
        std::memcpy(to, from, 4);
        std::memcpy(to + 4, from, row);
        std::memcpy(to + 4 + row, from + row - 4, 4);
    }
    gl.BindTexture(GL_TEXTURE_2D, texture);
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, w, h, GL_RGBA, GL_UNSIGNED_BYTE, padded.data());
}

Frame Frame::cut(const Rect& part) const {
    if (!place || original.width <= 0 || original.height <= 0) return {};
    Frame piece = *this;
    const float perX = (right - left) / float(original.width), perY = (bottom - top) / float(original.height);
    piece.left = left + float(part.x) * perX;
    piece.right = left + float(part.right()) * perX;
    piece.top = top + float(part.y) * perY;
    piece.bottom = top + float(part.top()) * perY;
    piece.original = {part.width, part.height};
    return piece;
}

Frame Frame::upsideDown() const {
    Frame turned = *this;
    std::swap(turned.top, turned.bottom);
    return turned;
}

Textures::Textures() : read([](const std::string& path) { return files.read(path); }) {}

Textures::~Textures() = default;

Frame Textures::frame(const std::string& path) {
    if (path.empty()) return {};
    if (const auto known = byPath.find(path); known != byPath.end()) return known->second;
    // A miss is not remembered: the file may be downloaded later. Only its log line comes once.
    const std::string bytes = read(path);
    if (const Size size = pngSize(bytes); !gl.connected && size != Size{})
        return byPath[path] = store(int(size.width), int(size.height), nullptr);
    const Surface surface = bytes.empty() ? nullptr : decode(bytes);
    if (!surface) {
        if (missing.insert(path).second) log(bytes.empty() ? "Picture missing: {}" : "Picture broken: {}", path);
        return {};
    }
    const std::size_t row = std::size_t(surface->w) * 4;
    auto* pixels = static_cast<std::uint8_t*>(surface->pixels);
    for (int y = 1; std::size_t(surface->pitch) != row && y < surface->h; ++y)
        std::memmove(pixels + y * row, pixels + std::size_t(y) * surface->pitch, row);
    premultiply(pixels, std::size_t(surface->w) * surface->h);
    return byPath[path] = store(surface->w, surface->h, pixels);
}

Frame Textures::frame(const Picture& picture) {
    if (picture.pixels.empty()) return {};
    std::vector<std::uint8_t> pixels = picture.pixels;
    premultiply(pixels.data(), pixels.size() / 4);
    return store(picture.width, picture.height, pixels.data());
}

void Textures::dropUnused() {
    // One use for each path: pieces cut from a picture, and the same picture under a second path, hold it too.
    std::erase_if(byPath, [](const auto& entry) { return entry.second.place.use_count() == 1; });
    std::erase_if(pages, [](const auto& page) { return page.use_count() == 1; });
}

Frame Textures::store(int width, int height, const std::uint8_t* pixels) {
    Frame frame;
    frame.original = {double(width), double(height)};
    const int w = width + 2, h = height + 2;
    if (w > pageSize || h > pageSize || w * h > largestShared) {
        const auto page = std::make_shared<TexturePage>(width, height, pixels);
        frame.place = std::make_shared<TexturePlace>(page, *page->take(width, height));
        frame.right = frame.bottom = 1;
        return frame;
    }

    std::optional<TexturePage::Area> area;
    std::shared_ptr<TexturePage> page;
    for (auto it = pages.begin(); it != pages.end() && !area; ++it)
        if ((*it)->context == gl.context && (area = (*it)->take(w, h))) page = *it;
    if (!area) {
        page = pages.emplace_back(std::make_shared<TexturePage>(pageSize, pageSize, nullptr));
        area = page->take(w, h);
    }
    if (pixels) page->fill(*area, pixels);
    frame.place = std::make_shared<TexturePlace>(page, *area);
    frame.left = float(area->x + 1) / pageSize;
    frame.top = float(area->y + 1) / pageSize;
    frame.right = float(area->x + 1 + width) / pageSize;
    frame.bottom = float(area->y + 1 + height) / pageSize;
    return frame;
}

}  // namespace engine
