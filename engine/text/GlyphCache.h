#pragma once

#include <unordered_map>

#include "engine/draw/Texture.h"
#include "engine/text/Fonts.h"

namespace engine {

// Letters as small white pictures. They are on the same texture pages as all other pictures, so that texts and sprites
// go in one draw call.
class GlyphCache {
public:
    struct Entry {
        Frame frame;  // empty for blanks
        int left = 0, top = 0;
    };

    explicit GlyphCache(Textures& textures) : textures(textures) {}

    // Sizes and outlines are in pixels of the screen.
    const Entry& find(Fonts::Glyph glyph, double pixelSize, double outline);
    // Empties the cache once letters of many sizes have piled up. Must not be called while letters wait to be drawn.
    void trim();
    void forget();

private:
    Textures& textures;
    std::unordered_map<std::uint64_t, Entry> entries;
    std::size_t pixels = 0;
    std::vector<std::uint8_t> white;
};

}  // namespace engine
