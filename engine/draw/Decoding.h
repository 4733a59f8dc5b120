#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

// From the bytes of a picture file to its pixels. None of it needs the graphics driver, so any thread may do it.
namespace engine {

// What the first bytes of a PNG file tell.
struct PictureHead {
    int width = 0, height = 0;  // in pixels
    int density = 1;            // pixels a design unit
};
std::optional<PictureHead> pngHead(std::string_view bytes);

// Four bytes a pixel, colours multiplied by alpha, top row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint8_t> bytes;
    bool solid = false;  // nothing shows through anywhere

    void premultiply();
    void halve();  // of even width and height
};
// One pixel more on every side, which repeats the edge: on a shared page, smoothing never mixes in a neighbour.
void copyWithRim(int width, int height, const std::uint8_t* pixels, std::vector<std::uint8_t>& to);
// Of a PNG or JPG file; no bytes for a broken one.
Pixels decodePicture(std::string_view file);

}  // namespace engine
