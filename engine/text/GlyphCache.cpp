#include "engine/text/GlyphCache.h"

#include <cmath>

namespace engine {
namespace {

constexpr double steps = 16;                     // to a pixel: the precision of sizes and outlines
constexpr std::size_t budget = 3 * 2048 * 2048;  // pixels of all letters together

}  // namespace

const GlyphCache::Entry& GlyphCache::find(Fonts::Glyph glyph, double pixelSize, double outline) {
    const auto size = std::uint64_t(std::lround(pixelSize * steps)),
               width = std::uint64_t(std::lround(outline * steps));
    const auto [known, isNew] = entries.try_emplace(std::uint64_t(glyph) | size << 32 | width << 50);
    Entry& entry = known->second;
    if (!isNew) return entry;

    const Fonts::Image image = fonts.draw(glyph, double(size) / steps, double(width) / steps);
    if (image.coverage.empty()) return entry;
    white.resize(image.coverage.size() * 4);
    for (std::size_t i = 0; i < white.size(); ++i) white[i] = image.coverage[i / 4];
    entry = {textures.store(image.width, image.height, white.data()), image.left, image.top};
    pixels += image.coverage.size();
    return entry;
}

void GlyphCache::trim() {
    if (pixels >= budget) forget();
}

void GlyphCache::forget() {
    entries.clear();
    pixels = 0;
}

}  // namespace engine
