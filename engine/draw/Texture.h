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
    // A part, in units of the art, y down from the top: cells of a strip, pieces of a sheet.
    Frame cut(const Rect& part) const;
    friend bool operator==(const Frame&, const Frame&) = default;

private:
    friend class Textures;
    friend class Renderer;
    std::shared_ptr<TexturePlace> place;
    float left = 0, top = 0, right = 1, bottom = 1;  // of the picture's width and height
    Size original;
};

// All pictures, by path. Small ones share pages, so that a whole screen is drawn in a few calls. Those that
// nobody holds any more are kept for the next time, until their room is needed.
class Textures {
public:
    // Where the bytes of a file come from; nothing = no such file.
    using Reader = std::function<std::string(const std::string& path)>;

    // Where a unit gets hardly more than one pixel, denser art is halved.
    explicit Textures(double pixelsPerUnit = 1);
    ~Textures();
    Textures(const Textures&) = delete;
    Textures& operator=(const Textures&) = delete;

    // The picture of a PNG or JPG file. "" and a missing or broken file give an empty frame; the latter are logged
    // once.
    Frame frame(const std::string& path);
    // A picture made in memory, with straight alpha. It lives as long as somebody holds the frame.
    Frame frame(const Picture& picture);
    // Frees the pictures that nobody holds. Those on screen stay whole.
    void dropUnused();

    // From now on a frame is given at once, with its size, and a worker decodes its pixels: until they have arrived it
    // draws nothing. For a game that is played; tests and tools want each picture whole.
    void decodeAhead();
    bool decodesAhead() const;
    // Takes in what has been decoded, and waits for the rest, for at most so many seconds. False while some is missing.
    bool receive(double patience);

    // Brings every picture to the graphics driver again, for one that has lost them or a screen that shows more of
    // them.
    void renew(double pixelsPerUnit);
    bool areTooCoarse(double pixelsPerUnit) const;

    std::size_t bytes() const;       // that the graphics driver holds
    std::size_t budget = 224 << 20;  // of them; only what is held goes beyond it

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
