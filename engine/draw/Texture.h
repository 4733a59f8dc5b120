#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

struct Picture;
class TexturePage;
class TexturePlace;

// A picture ready for drawing, or a part of one: a value that is cheap to copy. An empty frame draws nothing.
class Frame {
public:
    Frame() = default;

    explicit operator bool() const { return place != nullptr; }
    Size size() const { return original; }  // in design units, however many pixels the art has for each
    bool isSolid() const;                   // nothing behind it shows through
    // Cuts out a part, such as a cell of a strip or a piece of a sheet. `part` is in the units of size(), y down from
    // the top.
    Frame cut(const Rect& part) const;
    friend bool operator==(const Frame&, const Frame&) = default;

private:
    friend class Textures;
    friend class Renderer;
    std::shared_ptr<TexturePlace> place;
    float left = 0, top = 0, right = 1, bottom = 1;  // of the picture's width and height
    Size original;
};

// All pictures, by path. Small ones share pages, so that a whole screen is drawn in a few calls. Pictures that nobody
// holds any more are kept for the next time, until their room is needed.
class Textures {
public:
    // Returns the bytes of a file; an empty string if there is no such file.
    using Reader = std::function<std::string(const std::string& path)>;

    // On a screen with hardly more than one pixel per design unit, art with two or more pixels per unit is halved.
    explicit Textures(double pixelsPerUnit = 1);
    ~Textures();
    Textures(const Textures&) = delete;
    Textures& operator=(const Textures&) = delete;

    // Returns the picture of a PNG or JPG file. The frame is empty for "", and for a missing or broken file, which is
    // logged once.
    Frame frame(const std::string& path);
    // A picture made in memory, with straight alpha. It lives as long as somebody holds the frame.
    Frame frame(const Picture& picture);
    // Frees the pictures that nobody holds. Pictures in use stay.
    void dropUnused();

    // From now on, frame() returns at once with the picture's size, while a worker thread decodes the pixels. Until
    // they have arrived, the frame draws nothing. For a game that is being played; most tests and tools need each
    // picture complete.
    void decodeAhead();
    bool decodesAhead() const;
    // Takes over the pictures decoded so far, and waits up to `patience` seconds for the rest. False while any is
    // missing.
    bool receive(double patience);

    // Loads every picture into the graphics driver again: after the driver has lost them, or for a screen with another
    // number of pixels per unit.
    void renew(double pixelsPerUnit);
    bool areTooCoarse(double pixelsPerUnit) const;

    std::size_t bytes() const;       // that the graphics driver holds
    std::size_t budget = 224 << 20;  // limit for bytes(), exceeded only by pictures in use

    Reader read;

private:
    friend class Renderer;
    friend class GlyphCache;
    Frame store(int width, int height, const std::uint8_t* premultiplied);
    void store(TexturePlace& place, int width, int height, const std::uint8_t* premultiplied);
    std::optional<Size> load(const std::string& path, const std::shared_ptr<TexturePlace>& place);
    void hurry(TexturePlace& place);

    struct Impl;
    std::unique_ptr<Impl> impl;
};

}  // namespace engine
