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
    void revise();     // call when its pixels have changed
    void keepSharp();  // turns smoothing off, for a page that is only copied pixel for pixel

    const int width, height;
    const int context;
    GLuint texture = 0;
    std::uint64_t revision = 0;  // a new number after every change, which no other page ever gets

private:
    std::vector<Area> empty;
    int taken = 0;
};

// The place of a picture on a page. It is freed with the last Frame of the picture. The picture may move to another
// page, and its frames move along.
class TexturePlace {
public:
    TexturePlace() = default;
    ~TexturePlace() { leave(); }
    TexturePlace(const TexturePlace&) = delete;
    TexturePlace& operator=(const TexturePlace&) = delete;

    void settle(std::shared_ptr<TexturePage> newPage, TexturePage::Area newArea, int newRim) {
        leave();
        page = std::move(newPage), area = newArea, rim = newRim;
        left = float(area.x + rim) / float(page->width), width = float(area.width - 2 * rim) / float(page->width);
        top = float(area.y + rim) / float(page->height), height = float(area.height - 2 * rim) / float(page->height);
    }

    std::shared_ptr<TexturePage> page;
    TexturePage::Area area{};
    int rim = 0;

    // Convert a share of the picture's width or height to one of the page's.
    float across(float share) const { return left + share * width; }
    float down(float share) const { return top + share * height; }

    // Only the game's thread changes these, never the worker that decodes the picture.
    bool filled = true, hurried = false, solid = false;

private:
    void leave() {
        if (page) page->giveBack(area);
    }
    float left = 0, top = 0, width = 1, height = 1;
};

}  // namespace engine
