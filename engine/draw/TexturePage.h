#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Gl.h"

namespace engine {

// One texture of the graphics driver, shared by many pictures or taken by a single one.
class TexturePage {
public:
    struct Area {
        int x, y, width, height;
    };

    TexturePage(int width, int height, const void* pixels);
    ~TexturePage();
    TexturePage(const TexturePage&) = delete;
    TexturePage& operator=(const TexturePage&) = delete;

    std::optional<Area> take(int width, int height);
    void giveBack(Area area);
    void fill(Area area, const std::uint8_t* pixels);
    void revise();     // its pixels have changed
    void keepSharp();  // it is only ever copied, pixel for pixel

    const int width, height;
    const int context;
    GLuint texture = 0;
    std::uint64_t revision = 0;  // no other page, and no other state of this one, has the same

private:
    std::vector<Area> empty;
    int taken = 0;
};

// Where a picture lies: the room is given back with the last frame that shows it.
struct TexturePlace {
    TexturePlace(std::shared_ptr<TexturePage> page, TexturePage::Area area) : page(std::move(page)), area(area) {}
    ~TexturePlace() { page->giveBack(area); }
    TexturePlace(const TexturePlace&) = delete;
    TexturePlace& operator=(const TexturePlace&) = delete;

    const std::shared_ptr<TexturePage> page;
    const TexturePage::Area area;

    // A decoder's worker leaves these alone: they change when the game's thread takes its pixels in.
    mutable bool filled = true, hurried = false, solid = false;
};

}  // namespace engine
