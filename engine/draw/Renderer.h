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

// A custom shader program for single sprites. Its attributes are vec4 position (in design units on the screen), vec2
// texCoord and vec4 color. Its uniforms are mat4 projection, sampler2D picture, and those of the sprite's Effect.
// Colours are premultiplied by alpha.
class Program;

// A custom shader for one sprite, with its uniforms.
struct Effect {
    std::shared_ptr<const Program> program;
    std::map<std::string, std::vector<float>> uniforms;  // one to four numbers each
};

// Options that few sprites need.
struct SpriteStyle {
    bool flipX = false, flipY = false;  // mirrors the picture inside its rectangle
    bool grey = false;                  // 0.299 r + 0.587 g + 0.114 b; tint and opacity still count
    bool additive = false;              // brightens what lies behind
    const Effect* effect = nullptr;     // its program decides about tint and opacity
};

// Collects what a frame shows, in drawing order, and hands it to the graphics driver in as few calls as possible.
// `world` takes a node's own space to the screen (design units, y up). `opacity` goes from 0 to 1 and includes that of
// all parents.
class Renderer {
public:
    explicit Renderer(Textures& textures);
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    void begin(const Screen& screen, Color background = {0, 0, 0, 255});
    void end();
    // Replaces begin() and end() where each pixel is costly, as without a graphics card: paints only the parts that
    // differ from the last frame drawn this way. False if nothing differs: then the window's surface was left alone,
    // and there is nothing to present.
    bool repaint(const Screen& screen, const std::function<void()>& draw);
    void repaintAll();                       // in the next repaint()
    void renew();                            // call after the driver has lost everything that it held
    int drawCalls() const { return calls; }  // of the last whole frame

    void sprite(const Frame& frame, const Affine& world, const Rect& rect, Color tint = {}, double opacity = 1,
                const SpriteStyle& style = {});
    // `middle` is the part that stretches, in the units of frame.size(), y down from the top. Corners keep their size,
    // and shrink together when the rectangle is smaller than they are.
    void nineSlice(const Frame& frame, const Rect& middle, const Affine& world, const Rect& rect, Color tint = {},
                   double opacity = 1, const SpriteStyle& style = {});
    void rectangle(const Affine& world, const Rect& rect, Color color, double opacity = 1);
    void text(const TextLayout& layout, const Affine& world, Color tint = {}, double opacity = 1);

    // Between pushClip() and popClip(), only what lies inside `rect` shows. The rectangle may be scaled, rotated and
    // nested in others.
    void pushClip(const Affine& world, const Rect& rect);
    void popClip();
    // Lets the clip that was pushed last fade out at two opposite edges. Everything between `from` and `to` shows in
    // full. Beyond `from` it fades out over the length `before`, and beyond `to` over the length `after`.
    void fadeClip(const Affine& world, Vec2 from, Vec2 to, double before, double after);
    // Whether any part of `rect` can show inside the current clip. If not, it needn't be drawn.
    bool shows(const Affine& world, const Rect& rect) const;

    // Returns a lasting picture of what `draw` draws in the area of size `visible` at the origin. May also be called
    // between begin() and end().
    Frame capture(Size visible, double pixelsPerUnit, const std::function<void()>& draw);
    Picture read(const Frame& captured) const;
    // Returns a blurred copy. `strength` is the deviation of the Gaussian blur, in the frame's units.
    Frame blurred(const Frame& frame, double strength = 3);

    // Frosted glass over the whole screen. Everything drawn between beginFrost() and endFrost() becomes a coarse,
    // blurred picture, which frost() shows. The picture can be used for a few frames, as long as keepsFrost() is true
    // for the ticket that endFrost() has returned.
    void beginFrost();
    std::uint64_t endFrost();
    bool keepsFrost(std::uint64_t ticket) const;
    void frost();

    // Returns the program of this name, and compiles it the first time. If a shader is faulty, logs the reason and
    // returns the plain program.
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
