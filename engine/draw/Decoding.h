#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

// Decodes picture files to pixels. Nothing here needs the graphics driver, so any thread may do it.
namespace engine {

// The size and density of a picture, as the first bytes of its PNG file tell them.
struct PictureHead {
    int width = 0, height = 0;  // in pixels
    int density = 1;            // pixels per design unit

    Size size() const { return {double(width) / density, double(height) / density}; }  // in design units
};
std::optional<PictureHead> pngHead(std::string_view bytes);
// The first bytes of a file, enough for pngHead(); empty if there is no such file.
std::string startOf(const std::string& fullPath);

// The folder of the pictures that tools/paint has made for the game. Somebody may replace one of them with a picture of
// his own. The new picture is shown in the size of the painted one, however many pixels it has, as image editors drop
// the density from the file.
inline std::string paintedPictures;
std::optional<PictureHead> paintedHead(std::string_view name);

// A decoded picture: four bytes a pixel, colours multiplied by alpha, top row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint8_t> bytes;
    bool solid = false;  // nothing shows through anywhere

    void premultiply();
    void halve();  // width and height must be even
};
// Copies a picture and adds a rim of one pixel that repeats its edge, so that smoothing on a shared page never mixes in
// a neighbouring picture.
void copyWithRim(int width, int height, const std::uint8_t* pixels, std::vector<std::uint8_t>& to);
// Decodes a PNG or JPG file. The result has no bytes if the file is broken.
Pixels decodePicture(std::string_view file);

}  // namespace engine
