#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

// From the bytes of a picture file to its pixels. None of it needs the graphics driver, so any thread may do it.
namespace engine {

// What the first bytes of a PNG file tell.
struct PictureHead {
    int width = 0, height = 0;  // in pixels
    int density = 1;            // pixels a design unit

    Size size() const { return {double(width) / density, double(height) / density}; }  // in design units
};
std::optional<PictureHead> pngHead(std::string_view bytes);
// Enough of a file for its head; empty if there is none.
std::string startOf(const std::string& fullPath);

// Where the painted pictures of the game lie, by name. Somebody's own picture in place of one of them is shown as large
// as that, however many pixels it has: image editors forget the density.
inline std::string paintedPictures;
std::optional<PictureHead> paintedHead(std::string_view name);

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
