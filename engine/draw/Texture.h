#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

struct Picture;
class TexturePage;
struct TexturePlace;

// A picture ready for drawing, or a part of one: a value that is cheap to copy. An empty frame draws nothing.
class Frame {
public:
    Frame() = default;

    explicit operator bool() const { return place != nullptr; }
    Size size() const { return original; }  // of the art, in pixels, which are design units
    // A part, in pixels of the art, y down from the top: cells of a strip, pieces of a sheet.
    Frame cut(const Rect& part) const;
    // The same picture with its top row at the bottom.
    Frame upsideDown() const;
    friend bool operator==(const Frame&, const Frame&) = default;

private:
    friend class Textures;
    friend class Renderer;
    std::shared_ptr<const TexturePlace> place;
    float left = 0, top = 0, right = 0, bottom = 0;  // texture coordinates of the edges
    Size original;
};

// All pictures, by path. Small ones share pages, so that a whole screen is drawn in a few calls.
class Textures {
public:
    // Where the bytes of a file come from; nothing = no such file.
    using Reader = std::function<std::string(const std::string& path)>;

    Textures();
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

    Reader read;

private:
    friend class Renderer;
    friend class GlyphCache;
    Frame store(int width, int height, const std::uint8_t* premultiplied);

    std::unordered_map<std::string, Frame> byPath;
    std::unordered_set<std::string> missing;
    std::vector<std::shared_ptr<TexturePage>> pages;
};

}  // namespace engine
