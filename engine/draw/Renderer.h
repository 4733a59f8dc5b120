#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"

namespace engine {

class GlyphCache;
class TextLayout;

// A shader program of our own for single sprites. Attributes: vec4 position (placed on the screen), vec2 texCoord,
// vec4 color. Uniforms: mat4 projection, sampler2D picture, and those of the sprite. Colours are premultiplied by
// alpha.
class Program;

// What a custom program draws a sprite with.
struct Effect {
    std::shared_ptr<const Program> program;
    std::map<std::string, std::vector<float>> uniforms;  // one to four numbers each
};

// The rarer wishes of a sprite.
struct SpriteStyle {
    bool flipX = false, flipY = false;  // mirrors the picture inside its rectangle
    bool grey = false;                  // 0.299 r + 0.587 g + 0.114 b; tint and opacity still count
    bool additive = false;              // brightens what lies behind
    const Effect* effect = nullptr;     // its program decides about tint and opacity
};

// Collects what a frame shows, in drawing order, and hands it to the graphics driver in as few calls as possible.
// `world` takes a node's own space to the screen (design units, y up); opacity is 0 to 1, the product of all parents.
class Renderer {
public:
    explicit Renderer(Textures& textures);
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    void begin(const Screen& screen, Color background = {0, 0, 0, 255});
    void end();
    // In place of the two, where each pixel is dear: paints only the parts that differ from the last such frame. False
    // if none does: then the window's surface was left alone, and there is nothing to present.
    bool repaint(const Screen& screen, const std::function<void()>& draw);
    void repaintAll();                       // the next time
    void renew();                            // after the driver has lost all that it was given
    int drawCalls() const { return calls; }  // of the last whole frame

    void sprite(const Frame& frame, const Affine& world, const Rect& rect, Color tint = {}, double opacity = 1,
                const SpriteStyle& style = {});
    // `middle` is the part that stretches, in pixels of the art, y down from the top. Corners keep their size, and
    // shrink together when the rectangle is smaller than they are.
    void nineSlice(const Frame& frame, const Rect& middle, const Affine& world, const Rect& rect, Color tint = {},
                   double opacity = 1, const SpriteStyle& style = {});
    void rectangle(const Affine& world, const Rect& rect, Color color, double opacity = 1);
    void text(const TextLayout& layout, const Affine& world, Color tint = {}, double opacity = 1);

    // Between the two, only what lies inside `rect` shows, however it is scaled, turned and nested.
    void pushClip(const Affine& world, const Rect& rect);
    void popClip();
    // Until the clip that was pushed last ends, things fade out beyond the two ends of the line from `from` to `to`,
    // over the lengths `before` and `after`.
    void fadeClip(const Affine& world, Vec2 from, Vec2 to, double before, double after);
    // Whether any of `rect` can show: what cannot needs no drawing.
    bool shows(const Affine& world, const Rect& rect) const;

    // What `draw` draws of the `visible` units from the origin, as a picture that stays. Also between begin and end.
    Frame capture(Size visible, double pixelsPerUnit, const std::function<void()>& draw);
    Picture read(const Frame& captured) const;
    // Gaussian blur, vertical then horizontal.
    Frame blurred(const Frame& frame, double strength = 3);

    // Frosted glass over the whole screen. What is drawn between the first two is kept, coarse and blurred, and
    // frost() shows it. For a few frames it need not be drawn again: so long its ticket is kept.
    void beginFrost();
    std::uint64_t endFrost();
    bool keepsFrost(std::uint64_t ticket) const;
    void frost();

    // Programs are kept by name; a faulty text is logged and gives the plain program.
    std::shared_ptr<const Program> program(const std::string& name, const std::string& vertex,
                                           const std::string& fragment);
    std::shared_ptr<const Program> program(const std::string& name) const;  // nothing if unknown
    void keep(const std::string& name, std::shared_ptr<const Program> program);

private:
    struct Impl;
    std::unique_ptr<Impl> impl;
    int calls = 0;
};

}  // namespace engine
