#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <optional>
#include <span>
#include <unordered_map>
#include <utility>

#include "engine/draw/Canvas.h"
#include "engine/draw/Changes.h"
#include "engine/draw/Program.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/TexturePage.h"
#include "engine/text/GlyphCache.h"
#include "engine/text/TextLayout.h"

// The inside of the renderer, for its own files only.
namespace engine {
namespace batching {

constexpr std::size_t mostPages = 8;  // textures that one draw call can use on every phone
constexpr std::size_t mostVertices = 65535;
constexpr double patience = 0.002;  // seconds per frame to wait for decoding; small pictures are always ready in time
constexpr double longestForBackdrop = 2, backdropLook = 0.005;

using Rgba = std::array<std::uint8_t, 4>;

struct Corner {
    float x, y, u, v;
};

struct Drawn {
    Corner corner;
    Rgba color;
    std::uint8_t page, grey, unused[2];
};

// All points (x, y) where a·x + b·y + c is at least 0.
struct HalfPlane {
    double a, b, c;
    double operator()(const Corner& p) const { return a * p.x + b * p.y + c; }
};

// A list that gets many thousand items per frame. grow() adds several at once and returns the first of them, for the
// caller to fill in.
template <class Item>
class Pile {
public:
    Item* grow(std::size_t more) {
        if (count + more > items.size()) [[unlikely]]
            makeRoom(more);
        return &items[std::exchange(count, count + more)];
    }
    const Item* data() const { return items.data(); }
    std::size_t size() const { return count; }
    bool empty() const { return count == 0; }
    void clear() { count = 0; }

private:
    [[gnu::noinline]] void makeRoom(std::size_t more) { items.resize(2 * (count + more)); }

    std::vector<Item> items;
    std::size_t count = 0;
};

struct Clip {
    Rect bounds;         // sides parallel to the screen's
    std::size_t planes;  // how many of Impl::planes cut as well, for rotated rectangles
    // For a clip that fades out towards two opposite edges. Nothing shows where a plane's value is 0, and everything
    // where it is 1 or more.
    std::optional<std::array<HalfPlane, 2>> fades{};
};

constexpr const char* vertexText = R"(
attribute vec4 position;
attribute vec2 texCoord;
attribute vec4 color;
attribute vec2 choice;
uniform mat4 projection;
varying vec2 uv;
varying vec4 tint;
varying vec2 chosen;
void main() {
    gl_Position = projection * position;
    uv = texCoord;
    tint = color;
    chosen = choice;
}
)";

// Tints reach the shader multiplied by their alpha, as the pictures are. With an alpha of 0, the colour is added to
// what lies behind, and so brightens it.
inline Rgba premultiplied(Color tint, double opacity, bool additive = false) {
    if (opacity >= 1 && tint.a == 255) return {tint.r, tint.g, tint.b, std::uint8_t(additive ? 0 : 255)};
    const double strength = std::clamp(opacity, 0.0, 1.0) * tint.a / 255;
    const auto part = [strength](double value) { return std::uint8_t(value * strength + 0.5); };
    return {part(tint.r), part(tint.g), part(tint.b), additive ? std::uint8_t(0) : part(255)};
}

inline bool upright(const Affine& m) { return (m.b == 0 && m.c == 0) || (m.a == 0 && m.d == 0); }

inline Corner corner(const Affine& world, double x, double y, float u, float v) {
    const Vec2 p = world.apply(Vec2{x, y});
    return {float(p.x), float(p.y), u, v};
}

inline Rect common(const Rect& a, const Rect& b) {
    const double x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::min(a.right(), b.right()) - x, std::min(a.top(), b.top()) - y};
}

}  // namespace batching

using namespace batching;

struct Renderer::Impl {
    Textures& textures;
    GlyphCache glyphs;
    Frame white;
    std::unordered_map<std::string, std::shared_ptr<const Program>> programs;
    std::shared_ptr<const Program> own[4];  // for 1, 2, 4 and 8 pages
    std::shared_ptr<const Program> blur;
    GLuint buffers[2] = {};

    // The surface that is drawn on, and the clips in force.
    Screen screen;
    std::vector<Clip> clips;
    std::vector<HalfPlane> planes;

    // In repaint(), batches are kept here until the end of the frame.
    struct Kept {
        Pile<Drawn> vertices;
        Pile<std::uint16_t> indices;
        std::vector<Rect> reach;  // the box around each triangle, in pixels
        std::shared_ptr<TexturePage> page;
        Effect effect;
    };
    std::vector<Kept> kept;
    std::size_t keptCount = 0;
    bool keeping = false;
    Changes changes;
    std::optional<Canvas> lastFrame;
    Frame lastPicture;

    // The current batch, which waits to be drawn.
    Pile<Drawn> vertices;
    Pile<std::uint16_t> indices;
    std::array<const TexturePage*, mostPages> pages{};
    std::array<std::shared_ptr<TexturePage>, mostPages> held;
    std::size_t pageCount = 0;
    Effect effect;  // if it has no program, the renderer's own is used
    int calls = 0;

    std::vector<Corner> polygon, cutPolygon, unfaded;

    struct Frost {
        Canvas seen, between;
        Frame picture, halfBlurred;
        Screen screen;
        Effect down, across;
    };
    std::unique_ptr<Frost> frost;
    std::optional<std::pair<Screen, bool>>
        beyondFrost;  // `screen` and `keeping` to return to, while the picture behind the glass is drawn
    std::uint64_t frostTicket = 0;
    int frostAge = 0;

    explicit Impl(Textures& textures) : textures(textures), glyphs(textures) {
        prepare();
        clips.assign(1, {{0, 0, screen.visible.width, screen.visible.height}, 0});
    }

    // Creates what every new context needs.
    void prepare() {
        const std::vector<std::uint8_t> pixels(4 * 4 * 4, 255);
        white = textures.store(4, 4, pixels.data());
        gl.GenBuffers(2, buffers);
    }

    // --- Collecting

    struct Paint {
        Rgba color;
        std::uint8_t grey = 0;
        const Effect* effect = nullptr;
    };
    static std::optional<Paint> paint(Color tint, double opacity, const SpriteStyle& style) {
        Paint paint{premultiplied(tint, opacity, style.additive), style.grey, nullptr};
        if (style.effect && style.effect->program) {
            const Program::Kind kind = style.effect->program->kind;
            if (kind == Program::Kind::Custom) {
                paint.effect = style.effect;
            } else {
                paint.color = {255, 255, 255, 255};
                paint.grey = kind == Program::Kind::Grey;
            }
        } else if (opacity <= 0 || tint.a == 0) {
            return std::nullopt;
        }
        return paint;
    }

    // Makes room in the current batch for one more piece from this page, or begins a new batch. Returns the page's
    // number in the batch, or nothing if the page's context is gone.
    std::optional<std::uint8_t> ready(const std::shared_ptr<TexturePage>& page, const Effect* wanted,
                                      std::size_t corners) {
        const bool plain = !wanted && !effect.program && vertices.size() + corners <= mostVertices;
        if (plain && pageCount > 0 && pages[pageCount - 1] == page.get()) return std::uint8_t(pageCount - 1);
        return change(page, wanted, corners);
    }

    std::optional<std::uint8_t> change(const std::shared_ptr<TexturePage>& page, const Effect* wanted,
                                       std::size_t corners) {
        if (page->context != gl.context) return std::nullopt;  // from a closed window or a lost context
        const bool sameEffect = wanted ? effect.program == wanted->program && effect.uniforms == wanted->uniforms
                                       : effect.program == nullptr;
        if (!sameEffect || vertices.size() + corners > mostVertices) {
            flush();
            if (!sameEffect) effect = wanted ? *wanted : Effect{};
        }
        for (std::size_t i = pageCount; i-- > 0;)
            if (pages[i] == page.get()) return std::uint8_t(i);
        // With a graphics card, each draw call is costly, so one call draws from many pages. Without one, each pixel is
        // costly: the processor would read all pages of the batch for it.
        if (pageCount >= (effect.program || gl.software || keeping ? 1 : mostPages)) flush();
        pages[pageCount] = page.get();
        held[pageCount] = page;
        return std::uint8_t(pageCount++);
    }

    void add(std::span<const Corner> corners, const Paint& paint, std::uint8_t page) {
        Drawn* next = vertices.grow(corners.size());
        for (const Corner& corner : corners) *next++ = {corner, paint.color, page, paint.grey, {}};
    }

    // Whether the picture can be drawn. If it isn't decoded yet, it will be decoded next.
    bool hasArrived(const Frame& frame) {
        if (frame && !frame.place->filled) textures.hurry(*frame.place);
        return frame && frame.place->filled;
    }

    // Waits for a picture that is to fill the screen, so that the window goes on showing the last frame instead of an
    // empty background. Returns whether the picture has arrived.
    bool awaitBackdrop(const Frame& frame, const Rect& seen) {
        const Size size = screen.visible;
        const bool fills = seen.x <= 0 && seen.y <= 0 && seen.right() >= size.width && seen.top() >= size.height;
        if (!frame || beyondFrost || !fills) return false;
        for (double waited = 0; !frame.place->filled && waited < longestForBackdrop; waited += backdropLook) {
            if (textures.receive(backdropLook)) break;
        }
        return frame.place->filled;
    }

    // Adds a convex piece, cut along the clips that reach into it. Cutting here instead of in the driver keeps scrolled
    // lists, bars and their surroundings in one draw call.
    void convex(std::span<const Corner> corners, const std::shared_ptr<TexturePage>& page, const Paint& paint) {
        float x0 = corners[0].x, x1 = x0, y0 = corners[0].y, y1 = y0;
        for (const Corner& p : corners.subspan(1)) {
            x0 = std::min(x0, p.x);
            x1 = std::max(x1, p.x);
            y0 = std::min(y0, p.y);
            y1 = std::max(y1, p.y);
        }
        const Clip& clip = clips.back();
        const Rect& bounds = clip.bounds;
        if (x0 >= bounds.right() || x1 <= bounds.x || y0 >= bounds.top() || y1 <= bounds.y) return;
        if (clips.size() > 1) {
            const bool inside = x0 >= bounds.x && x1 <= bounds.right() && y0 >= bounds.y && y1 <= bounds.top();
            if (!inside || clip.planes > 0) {
                polygon.assign(corners.begin(), corners.end());
                if (!inside) {
                    cut({1, 0, -bounds.x});
                    cut({-1, 0, bounds.right()});
                    cut({0, 1, -bounds.y});
                    cut({0, -1, bounds.top()});
                }
                for (std::size_t i = 0; i < clip.planes; ++i) cut(planes[i]);
                if (polygon.size() < 3) return;
                corners = polygon;
            }
            if (clip.fades) return faded(corners, page, paint, *clip.fades);
        }
        fan(corners, page, paint);
    }

    void fan(std::span<const Corner> corners, const std::shared_ptr<TexturePage>& page, const Paint& paint,
             const HalfPlane* fade = nullptr) {
        const auto unit = ready(page, paint.effect, corners.size());
        if (!unit) return;
        const auto first = std::uint16_t(vertices.size());
        if (!fade) add(corners, paint, *unit);
        for (std::size_t i = 0; fade && i < corners.size(); ++i) {
            Paint paler = paint;
            const double share = std::clamp((*fade)(corners[i]), 0.0, 1.0);
            for (std::uint8_t& part : paler.color) part = std::uint8_t(part * share + 0.5);
            add(corners.subspan(i, 1), paler, *unit);
        }
        connect(first, corners.size());
    }

    // Splits a piece where a fade begins. Each part then fades evenly from corner to corner, so colours at the corners
    // are enough.
    void faded(std::span<const Corner> corners, const std::shared_ptr<TexturePage>& page, const Paint& paint,
               const std::array<HalfPlane, 2>& fades) {
        for (const HalfPlane& fade : fades) {
            if (std::ranges::all_of(corners, [&](const Corner& p) { return fade(p) >= 1; })) continue;
            unfaded.assign(corners.begin(), corners.end());
            polygon = unfaded;
            cut({-fade.a, -fade.b, 1 - fade.c});
            if (polygon.size() >= 3) fan(polygon, page, paint, &fade);
            polygon = unfaded;
            cut({fade.a, fade.b, fade.c - 1});
            if (polygon.size() < 3) return;
            corners = polygon;
        }
        fan(corners, page, paint);
    }

    // Makes a fan of triangles from the corners that were added last.
    void connect(std::uint16_t first, std::size_t corners) {
        std::uint16_t* next = indices.grow(3 * (corners - 2));
        for (std::size_t i = 2; i < corners; ++i) {
            *next++ = first;
            *next++ = std::uint16_t(first + i - 1);
            *next++ = std::uint16_t(first + i);
        }
    }

    void cut(const HalfPlane& inside) {
        cutPolygon.clear();
        for (std::size_t i = 0; i < polygon.size(); ++i) {
            const Corner &p = polygon[i], &q = polygon[(i + 1) % polygon.size()];
            const double a = inside(p), b = inside(q);
            if (a >= 0) cutPolygon.push_back(p);
            if ((a >= 0) == (b >= 0)) continue;
            const float t = float(a / (a - b));
            cutPolygon.push_back(
                {p.x + (q.x - p.x) * t, p.y + (q.y - p.y) * t, p.u + (q.u - p.u) * t, p.v + (q.v - p.v) * t});
        }
        polygon.swap(cutPolygon);
    }

    // Moves a picture that begins in the middle of a pixel by half a pixel, as it would be blurred there. Centred
    // pictures of an odd size begin like that. Moving pictures hardly ever do, so motion stays smooth.
    Affine settled(const Affine& world, const Rect& rect) const {
        const bool unscaled = std::abs(world.a) == 1 && world.b == 0 && world.c == 0 && std::abs(world.d) == 1 &&
                              screen.viewport.width == screen.visible.width;
        if (!unscaled) return world;
        const auto step = [](double edge) {
            const double part = std::abs(edge) < 1e9 ? std::abs(edge - int(edge)) : 0;
            return std::abs(part - 0.5) < 0.01 ? 0.5 : 0;
        };
        Affine moved = world;
        moved.tx += step(world.a * rect.x + world.tx);
        moved.ty += step(world.d * rect.y + world.ty);
        return moved;
    }

    void quad(const Frame& frame, const Affine& world, const Rect& rect, float left, float top, float right,
              float bottom, const Paint& paint) {
        const TexturePlace& place = *frame.place;
        left = place.across(left), right = place.across(right), top = place.down(top), bottom = place.down(bottom);
        if (world.b == 0 && world.c == 0) {
            // Most sprites: they stand upright, and there is nothing to cut.
            const double x0 = world.a * rect.x + world.tx, x1 = world.a * rect.right() + world.tx;
            const double y0 = world.d * rect.y + world.ty, y1 = world.d * rect.top() + world.ty;
            const auto [west, east] = std::minmax(x0, x1);
            const auto [south, north] = std::minmax(y0, y1);
            const Rect& in = clips.back().bounds;
            if (west >= in.right() || east <= in.x || south >= in.top() || north <= in.y) return;
            if (clips.size() == 1) {
                const auto page = ready(frame.place->page, paint.effect, 4);
                if (!page) return;
                const auto first = std::uint16_t(vertices.size());
                Drawn* next = vertices.grow(4);
                next[0] = {{float(x0), float(y0), left, bottom}, paint.color, *page, paint.grey, {}};
                next[1] = {{float(x1), float(y0), right, bottom}, paint.color, *page, paint.grey, {}};
                next[2] = {{float(x1), float(y1), right, top}, paint.color, *page, paint.grey, {}};
                next[3] = {{float(x0), float(y1), left, top}, paint.color, *page, paint.grey, {}};
                std::uint16_t* index = indices.grow(6);
                for (const int corner : {0, 1, 2, 0, 2, 3}) *index++ = std::uint16_t(first + corner);
                return;
            }
        }
        const Corner corners[] = {
            corner(world, rect.x, rect.y, left, bottom), corner(world, rect.right(), rect.y, right, bottom),
            corner(world, rect.right(), rect.top(), right, top), corner(world, rect.x, rect.top(), left, top)};
        convex(corners, frame.place->page, paint);
    }

    // --- Drawing

    const Program* ownProgram();
    void flush() {
        if (keeping && !indices.empty()) {
            keep();
        } else if (!indices.empty()) {
            if (const Program* program = effect.program ? effect.program.get() : ownProgram()) draw(*program);
            ++calls;
        }
        vertices.clear();
        indices.clear();
        for (std::size_t i = 0; i < pageCount; ++i) held[i] = nullptr;
        pageCount = 0;
    }

    void draw(const Program& program);

    // Repainting.cpp
    void keep();
    bool drawKept();  // false if nothing has changed
    void drawPart(Kept& batch, const Rect& area);

    // Offscreen.cpp
    static Screen screenOf(const TexturePage& page, Size visible);
    static Frame wholeOf(const std::shared_ptr<TexturePage>& page, Size size);
    Effect blurring(const Frame& from, double strength, bool vertical);
    void prepareFrost();

    void startFrame() {
        textures.receive(patience);
        glyphs.trim();
        calls = 0;
        ++frostAge;
    }

    // Prepares for drawing on the surface that has just been bound.
    void aim(const Screen& at) {
        screen = at;
        clips.assign(1, {{0, 0, at.visible.width, at.visible.height}, 0});
        planes.clear();
        viewport();
        gl.Enable(GL_BLEND);
        gl.BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }

    void aimAndEmpty(const Screen& at, Color background, double opacity) {
        aim(at);
        gl.ClearColor(0, 0, 0, float(opacity));
        gl.Clear(GL_COLOR_BUFFER_BIT);
        if (background != Color{0, 0, 0, 0} && background != Color{0, 0, 0, 255}) {
            const Rect& v = at.viewport;
            gl.Enable(GL_SCISSOR_TEST);
            gl.Scissor(GLint(v.x), GLint(v.y), GLsizei(v.width), GLsizei(v.height));
            gl.ClearColor(float(background.r) / 255, float(background.g) / 255, float(background.b) / 255, 1);
            gl.Clear(GL_COLOR_BUFFER_BIT);
            gl.Disable(GL_SCISSOR_TEST);
        }
    }

    void viewport() const {
        const Rect& v = screen.viewport;
        gl.Viewport(GLint(v.x), GLint(v.y), GLsizei(v.width), GLsizei(v.height));
    }

    void fillScreen(const Frame& with, const Effect* through = nullptr) {
        clips.push_back({{0, 0, screen.visible.width, screen.visible.height}, 0});
        fillClip(with, through);
        clips.pop_back();
    }

    void fillClip(const Frame& with, const Effect* through = nullptr) {
        quad(with, {}, clips.back().bounds, with.left, with.top, with.right, with.bottom,
             {{255, 255, 255, 255}, 0, through});
        flush();
    }

    void letters(const TextLayout& layout, const TextLayout::Row& row, const Affine& world, bool resting,
                 double pixelSize, double outline, const Paint& paint);
};

}  // namespace engine
