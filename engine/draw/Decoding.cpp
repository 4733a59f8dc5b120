#include "engine/draw/Decoding.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>

namespace engine {
namespace {

constexpr std::uint32_t largestSide = 16384, largestDensity = 4;
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

}  // namespace

std::optional<PictureHead> pngHead(std::string_view bytes) {
    if (bytes.size() < 45 || !bytes.starts_with("\x89PNG\r\n\x1a\n") || bytes.substr(12, 4) != "IHDR") return {};
    const auto number = [&](std::size_t at) {
        std::uint32_t value = 0;
        for (const char byte : bytes.substr(at, 4)) value = value << 8 | std::uint8_t(byte);
        return value;
    };
    const std::uint32_t width = number(16), height = number(20);
    if (std::min(width, height) == 0 || std::max(width, height) > largestSide) return {};
    PictureHead head{int(width), int(height)};
    // tools/paint writes the density into the second chunk, "pHYs", as pixels per unit, and leaves the unit
    // unspecified.
    const bool told = bytes.size() > 49 && bytes.substr(37, 4) == "pHYs" && bytes[49] == 0;
    if (told && number(41) == number(45) && number(41) >= 1 && number(41) <= largestDensity)
        head.density = int(number(41));
    return head;
}

std::optional<PictureHead> paintedHead(std::string_view name) {
    constexpr std::string_view folder = "res/";  // some names begin with it, most don't
    if (name.starts_with(folder)) name.remove_prefix(folder.size());
    return paintedPictures.empty() ? std::nullopt : pngHead(startOf(paintedPictures + std::string(name)));
}

std::string startOf(const std::string& fullPath) {
    std::string bytes(64, '\0');
    std::ifstream file(fullPath, std::ios::binary);
    bytes.resize(std::size_t(file.read(bytes.data(), std::ssize(bytes)).gcount()));
    return bytes;
}

void Pixels::premultiply() {
    solid = true;
    for (std::uint8_t *pixel = bytes.data(), *const end = pixel + bytes.size(); pixel != end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 255) continue;
        solid = false;
        for (int i = 0; i < 3; ++i) {
            const unsigned product = pixel[i] * alpha + 128;
            pixel[i] = std::uint8_t((product + (product >> 8)) >> 8);
        }
    }
}

void Pixels::halve() {
    const std::size_t row = std::size_t(width) * 4;
    width /= 2, height /= 2;
    std::uint8_t* to = bytes.data();
    for (int y = 0; y < height; ++y) {
        const std::uint8_t* from = bytes.data() + 2 * std::size_t(y) * row;
        for (int x = 0; x < width; ++x, from += 8) {
            for (std::size_t i = 0; i < 4; ++i)
                *to++ = std::uint8_t((from[i] + from[i + 4] + from[row + i] + from[row + i + 4] + 2) / 4);
        }
    }
    bytes.resize(std::size_t(width) * height * 4);
}

void copyWithRim(int width, int height, const std::uint8_t* pixels, std::vector<std::uint8_t>& rimmed) {
    const std::size_t row = std::size_t(width) * 4;
    rimmed.resize((row + 8) * (height + 2));
    std::uint8_t* to = rimmed.data();
    for (int y = -1; y <= height; ++y, to += row + 8) {
        const std::uint8_t* from = pixels + std::clamp(y, 0, height - 1) * row;
        std::memcpy(to, from, 4);
        std::memcpy(to + 4, from, row);
        std::memcpy(to + 4 + row, from + row - 4, 4);
    }
}

Pixels decodePicture(std::string_view file) {
    if (file.empty()) return {};
    Surface surface(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) return {};
    const std::size_t row = std::size_t(surface->w) * 4;
    Pixels pixels{surface->w, surface->h, std::vector<std::uint8_t>(row * surface->h)};
    for (std::size_t y = 0; y < std::size_t(surface->h); ++y)
        std::memcpy(&pixels.bytes[y * row], static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch,
                    row);
    pixels.premultiply();
    return pixels;
}

}  // namespace engine
