#include "engine/draw/Renderer.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstddef>
#include <optional>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "engine/draw/Canvas.h"
#include "engine/draw/Changes.h"
#include "engine/draw/Program.h"
#include "engine/draw/TexturePage.h"
#include "engine/text/GlyphCache.h"
#include "engine/text/TextLayout.h"

namespace engine {
namespace {

constexpr std::size_t mostPages = 8;  // textures that one call can draw from, on any phone
constexpr std::size_t mostVertices = 65535;
constexpr double patience = 0.002;  // seconds a frame for pictures that are being decoded: small ones never miss it
constexpr double stencilThreshold = 0.05;
constexpr double largestLetter = 256;  // in pixels; larger ones are stretched
// Behind frosted glass: units a pixel, the blur in such pixels, and for how many frames a picture of it serves.
constexpr double frostGrain = 4, frostBlur = 3.5;
constexpr float frostSaturation = 1.4f;  // blurred and shaded colours would look muddy
constexpr int frostFrames = 4;

using Rgba = std::array<std::uint8_t, 4>;

struct Corner {
    float x, y, u, v;
};

struct Drawn {
    Corner corner;
    Rgba color;
    std::uint8_t page, grey, unused[2];
};

// Where a·x + b·y + c is at least 0.
struct HalfPlane {
    double a, b, c;
    double operator()(const Corner& p) const { return a * p.x + b * p.y + c; }
};

// A list that is written many thousand times a frame: room is made once for a whole piece, and not filled first.
template <class Item>
class Pile {
public:
    Item* grow(std::size_t more) {
        if (count + more > items.size()) items.resize(2 * (count + more));
        return &items[std::exchange(count, count + more)];
    }
    const Item* data() const { return items.data(); }
    std::size_t size() const { return count; }
    bool empty() const { return count == 0; }
    void clear() { count = 0; }

private:
    std::vector<Item> items;
    std::size_t count = 0;
};

struct Clip {
    Rect bounds;         // upright
    std::size_t planes;  // of turned rectangles, besides the bounds
    // How much shows towards two opposite edges: nothing at 0, all from 1 on.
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

std::string fragmentText(std::size_t pages, bool stencil) {
    std::string text = "varying vec2 uv;\nvarying vec4 tint;\nvarying vec2 chosen;\n";
    for (std::size_t i = 0; i < pages; ++i) text += "uniform sampler2D picture" + std::to_string(i) + ";\n";
    text += "void main() {\n    vec4 texel;\n";
    for (std::size_t i = 0; i < pages; ++i) {
        const std::string number = std::to_string(i);
        text += i + 1 < pages ? "    if (chosen.x < " + number + ".5) " : "    ";
        text += "texel = texture2D(picture" + number + ", uv);\n";
        if (i + 1 < pages) text += "    else\n";
    }
    text += "    texel.rgb = mix(texel.rgb, vec3(dot(texel.rgb, vec3(0.299, 0.587, 0.114))), chosen.y);\n";
    text += "    gl_FragColor = texel * tint;\n";
    if (stencil) text += "    if (gl_FragColor.a <= " + std::to_string(stencilThreshold) + ") discard;\n";
    return text + "}\n";
}

constexpr const char* blurText = R"(
varying vec2 uv;
uniform sampler2D picture;
uniform vec2 reach;
uniform vec4 area;
uniform float saturation;
void main() {
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int i = -8; i <= 8; ++i) {
        float weight = exp(-float(i * i) / 18.0);
        sum += weight * texture2D(picture, clamp(uv + float(i) * reach, area.xy, area.zw));
        weights += weight;
    }
    sum /= weights;
    gl_FragColor = vec4(mix(vec3(dot(sum.rgb, vec3(0.299, 0.587, 0.114))), sum.rgb, saturation), sum.a);
}
)";

// Tints reach the shader multiplied by their alpha, as the pictures are. Without alpha of its own a picture brightens.
Rgba premultiplied(Color tint, double opacity, bool additive = false) {
    if (opacity >= 1 && tint.a == 255) return {tint.r, tint.g, tint.b, std::uint8_t(additive ? 0 : 255)};
    const double strength = std::clamp(opacity, 0.0, 1.0) * tint.a / 255;
    const auto part = [strength](double value) { return std::uint8_t(value * strength + 0.5); };
    return {part(tint.r), part(tint.g), part(tint.b), additive ? std::uint8_t(0) : part(255)};
}

bool upright(const Affine& m) { return (m.b == 0 && m.c == 0) || (m.a == 0 && m.d == 0); }

Corner corner(const Affine& world, double x, double y, float u, float v) {
    const Vec2 p = world.apply(Vec2{x, y});
    return {float(p.x), float(p.y), u, v};
}

Rect common(const Rect& a, const Rect& b) {
    const double x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::min(a.right(), b.right()) - x, std::min(a.top(), b.top()) - y};
}

}  // namespace

struct Renderer::Impl {
    Textures& textures;
    GlyphCache glyphs;
    Frame white;
    std::unordered_map<std::string, std::shared_ptr<const Program>> programs;
    std::shared_ptr<const Program> own[4][2];  // for 1, 2, 4 and 8 pages; for stencils or not
    std::shared_ptr<const Program> blur;
    GLuint buffers[2] = {};

    // Where things are drawn to.
    Screen screen;
    std::vector<Clip> clips;
    std::vector<HalfPlane> planes;
    int stencils = 0;
    bool drawingStencil = false;

    // While only changes are repainted, batches wait here for the end of the frame.
    struct Kept {
        Pile<Drawn> vertices;
        Pile<std::uint16_t> indices;
        std::vector<Rect> reach;  // of each triangle, in pixels
        std::shared_ptr<TexturePage> page;
        Effect effect;
    };
    std::vector<Kept> kept;
    std::size_t keptCount = 0;
    bool keeping = false;
    Changes changes;
    std::optional<Canvas> lastFrame;
    Frame lastPicture;

    // What waits to be drawn.
    Pile<Drawn> vertices;
    Pile<std::uint16_t> indices;
    std::array<const TexturePage*, mostPages> pages{};
    std::array<std::shared_ptr<TexturePage>, mostPages> held;
    std::size_t pageCount = 0;
    Effect effect;  // without a program: the renderer's own
    int calls = 0;

    std::vector<Corner> polygon, cutPolygon, unfaded, meshCorners;

    struct Frost {
        Canvas seen, between;
        Frame picture, halfBlurred;
        Screen screen;
        Effect down, across;
    };
    std::unique_ptr<Frost> frost;
    std::optional<std::pair<Screen, bool>>
        beyondFrost;  // screen and keeping, while what lies behind the glass is drawn
    std::uint64_t frostTicket = 0;
    int frostAge = 0;

    explicit Impl(Textures& textures) : textures(textures), glyphs(textures) {
        const std::vector<std::uint8_t> pixels(4 * 4 * 4, 255);
        white = textures.store(4, 4, pixels.data());
        gl.GenBuffers(2, buffers);
        clips.assign(1, {{0, 0, screen.visible.width, screen.visible.height}, 0});
        programs["pGrayProgram"] = std::make_shared<Program>(Program::Kind::Grey);
        programs["pRemoveGrayProgram"] = std::make_shared<Program>(Program::Kind::Plain);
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

    // Makes room in the present batch for one more piece from this page, or begins a new one.
    std::optional<std::uint8_t> ready(const std::shared_ptr<TexturePage>& page, const Effect* wanted,
                                      std::size_t corners) {
        const bool plain = !wanted && !effect.program && vertices.size() + corners <= mostVertices;
        if (plain && pageCount > 0 && pages[pageCount - 1] == page.get()) return std::uint8_t(pageCount - 1);
        return change(page, wanted, corners);
    }

    std::optional<std::uint8_t> change(const std::shared_ptr<TexturePage>& page, const Effect* wanted,
                                       std::size_t corners) {
        if (page->context != gl.context) return std::nullopt;  // of a window that was closed
        if (drawingStencil) wanted = nullptr;
        const bool sameEffect = wanted ? effect.program == wanted->program && effect.uniforms == wanted->uniforms
                                       : effect.program == nullptr;
        if (!sameEffect || vertices.size() + corners > mostVertices) {
            flush();
            if (!sameEffect) effect = wanted ? *wanted : Effect{};
        }
        for (std::size_t i = pageCount; i-- > 0;)
            if (pages[i] == page.get()) return std::uint8_t(i);
        // A graphics card pays for each call. A processor pays for each pixel, and reads every page that it might need.
        if (pageCount >= (effect.program || gl.software || keeping ? 1 : mostPages)) flush();
        pages[pageCount] = page.get();
        held[pageCount] = page;
        return std::uint8_t(pageCount++);
    }

    void add(std::span<const Corner> corners, const Paint& paint, std::uint8_t page) {
        Drawn* next = vertices.grow(corners.size());
        for (const Corner& corner : corners) *next++ = {corner, paint.color, page, paint.grey, {}};
    }

    // A picture that is still being decoded is left out, and comes next.
    bool hasArrived(const Frame& frame) {
        if (frame && !frame.place->filled) textures.hurry(*frame.place);
        return frame && frame.place->filled;
    }

    // A convex piece, cut along the clips that reach into it. Cutting here instead of in the driver keeps scrolled
    // lists, bars and their surroundings in one call.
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

    // A piece is parted where a fade begins, so that the colours of its corners are all it takes.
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

    // Pictures of odd size that stand centred begin in the middle of a pixel, which would blur all of them. Only things
    // at rest are found there time after time, so that motion stays smooth.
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
                return connect(first, 4);
            }
        }
        const Corner corners[] = {
            corner(world, rect.x, rect.y, left, bottom), corner(world, rect.right(), rect.y, right, bottom),
            corner(world, rect.right(), rect.top(), right, top), corner(world, rect.x, rect.top(), left, top)};
        convex(corners, frame.place->page, paint);
    }

    // --- Drawing

    const Program* ownProgram() {
        const std::size_t size = pageCount <= 1 ? 0 : pageCount <= 2 ? 1 : pageCount <= 4 ? 2 : 3;
        auto& program = own[size][drawingStencil];
        if (!program) {
            program = Program::compile("sprites", vertexText, fragmentText(std::size_t(1) << size, drawingStencil));
            if (!program) return nullptr;
            gl.UseProgram(program->id);
            for (std::size_t i = 0; i < std::size_t(1) << size; ++i)
                gl.Uniform1i(program->uniform("picture" + std::to_string(i)), GLint(i));
        }
        return program.get();
    }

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

    void draw(const Program& program) {
        gl.UseProgram(program.id);
        const float w = float(screen.visible.width), h = float(screen.visible.height);
        const float projection[] = {2 / w, 0, 0, 0, 0, 2 / h, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};
        gl.UniformMatrix4fv(program.uniform("projection"), 1, GL_FALSE, projection);
        for (std::size_t i = 0; i < pageCount; ++i) {
            gl.ActiveTexture(GLenum(GL_TEXTURE0 + i));
            gl.BindTexture(GL_TEXTURE_2D, pages[i]->texture);
        }
        gl.ActiveTexture(GL_TEXTURE0);
        if (effect.program) {
            gl.Uniform1i(program.uniform("picture"), 0);
            for (const auto& [name, v] : effect.uniforms) {
                const GLint place = program.uniform(name);
                if (v.size() == 1) gl.Uniform1f(place, v[0]);
                if (v.size() == 2) gl.Uniform2f(place, v[0], v[1]);
                if (v.size() == 3) gl.Uniform3f(place, v[0], v[1], v[2]);
                if (v.size() == 4) gl.Uniform4f(place, v[0], v[1], v[2], v[3]);
            }
        }
        gl.BindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        gl.BufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Drawn)), vertices.data(), GL_STREAM_DRAW);
        gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(std::uint16_t)), indices.data(),
                      GL_STREAM_DRAW);
        const auto attribute = [](GLuint slot, GLint size, GLenum type, GLboolean normalized, std::size_t offset) {
            gl.EnableVertexAttribArray(slot);
            gl.VertexAttribPointer(slot, size, type, normalized, sizeof(Drawn), reinterpret_cast<void*>(offset));
        };
        attribute(Position, 2, GL_FLOAT, GL_FALSE, offsetof(Drawn, corner));
        attribute(TexCoord, 2, GL_FLOAT, GL_FALSE, offsetof(Drawn, corner) + offsetof(Corner, u));
        attribute(Tint, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Drawn, color));
        attribute(Choice, 2, GL_UNSIGNED_BYTE, GL_FALSE, offsetof(Drawn, page));
        gl.DrawElements(GL_TRIANGLES, GLsizei(indices.size()), GL_UNSIGNED_SHORT, nullptr);
    }

    void keep() {
        if (keptCount == kept.size()) kept.emplace_back();
        Kept& batch = kept[keptCount++];
        std::swap(batch.vertices, vertices);
        std::swap(batch.indices, indices);
        batch.page = held[0];
        batch.effect = effect;
        batch.reach.clear();

        std::uint64_t paint = Changes::mixed(batch.page->revision, std::uintptr_t(effect.program.get()));
        for (const auto& [name, values] : effect.uniforms)
            for (const float value : values) paint = Changes::mixed(paint, std::bit_cast<std::uint32_t>(value));
        const double perX = screen.viewport.width / screen.visible.width,
                     perY = screen.viewport.height / screen.visible.height;
        for (std::size_t i = 0; i < batch.indices.size(); i += 3) {
            const auto at = [&](int n) -> const Drawn& { return batch.vertices.data()[batch.indices.data()[i + n]]; };
            std::uint64_t digest = paint;
            for (int n = 0; n < 3; ++n)
                for (const auto word : std::bit_cast<std::array<std::uint64_t, 3>>(at(n)))
                    digest = Changes::mixed(digest, word);
            const auto [west, east] = std::minmax({at(0).corner.x, at(1).corner.x, at(2).corner.x});
            const auto [south, north] = std::minmax({at(0).corner.y, at(1).corner.y, at(2).corner.y});
            batch.reach.push_back({west * perX, south * perY, (east - west) * perX, (north - south) * perY});
            changes.note(batch.reach.back(), digest);
        }
    }

    // False if nothing has changed.
    bool drawKept() {
        flush();
        keeping = false;
        const auto areas = changes.areas();
        const std::span batches(kept.data(), std::exchange(keptCount, 0));
        gl.Enable(GL_SCISSOR_TEST);
        gl.ClearColor(0, 0, 0, 1);
        for (const Rect& area : areas) {
            gl.Scissor(GLint(area.x), GLint(area.y), GLsizei(area.width), GLsizei(area.height));
            gl.Clear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
            for (Kept& batch : batches) drawPart(batch, area);
        }
        gl.Disable(GL_SCISSOR_TEST);
        for (Kept& batch : batches) batch.page = nullptr;
        return !areas.empty();
    }

    void drawPart(Kept& batch, const Rect& area) {
        for (std::size_t i = 0; i < batch.reach.size(); ++i) {
            const Rect seen = common(area, batch.reach[i]);
            if (seen.width > 0 && seen.height > 0) std::copy_n(batch.indices.data() + 3 * i, 3, indices.grow(3));
        }
        if (indices.empty()) return;
        std::copy_n(batch.vertices.data(), batch.vertices.size(), vertices.grow(batch.vertices.size()));
        pages[0] = batch.page.get();
        pageCount = 1;
        std::swap(effect, batch.effect);
        flush();
        std::swap(effect, batch.effect);
    }

    void startFrame() {
        textures.receive(patience);
        glyphs.trim();
        calls = 0;
        ++frostAge;
    }

    // At a surface that has just been bound.
    void aim(const Screen& at) {
        screen = at;
        clips.assign(1, {{0, 0, at.visible.width, at.visible.height}, 0});
        planes.clear();
        stencils = 0;
        viewport();
        gl.StencilMask(0xFF);
        gl.ClearStencil(0);
        gl.Enable(GL_BLEND);
        gl.BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        applyStencil();
    }

    void aimAndEmpty(const Screen& at, Color background, double opacity) {
        aim(at);
        gl.ClearColor(0, 0, 0, float(opacity));
        gl.Clear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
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

    static Screen screenOf(const TexturePage& page, Size visible) {
        return {visible, {0, 0, double(page.width), double(page.height)}, page.height};
    }

    static Frame wholeOf(const std::shared_ptr<TexturePage>& page, Size size) {
        Frame frame;
        frame.place = std::make_shared<TexturePlace>(page, *page->take(page->width, page->height));
        frame.right = frame.top = 1;  // the driver keeps the lowest row first
        frame.original = size;
        return frame;
    }

    // One of the two passes of a Gaussian blur; `strength` is its deviation in the frame's units.
    Effect blurring(const Frame& from, double strength, bool vertical, float saturation = 1) {
        constexpr double deviation = 3;  // of the program's weights, in steps
        if (!blur) blur = Program::compile("blur", vertexText, blurText);
        const TexturePage& page = *from.place->page;
        const float step = float(strength / deviation);
        const float perX = (from.right - from.left) / float(from.size().width),
                    perY = std::abs(from.bottom - from.top) / float(from.size().height);
        const float halfX = 0.5f / float(page.width), halfY = 0.5f / float(page.height);
        return {blur,
                {{"reach", {vertical ? 0 : step * perX, vertical ? step * perY : 0}},
                 {"saturation", {saturation}},
                 {"area",
                  {from.left + halfX, std::min(from.top, from.bottom) + halfY, from.right - halfX,
                   std::max(from.top, from.bottom) - halfY}}}};
    }

    void prepareFrost() {
        const Size size = screen.visible;
        if (frost && frost->screen.visible == size) return;
        const auto page = [&] {
            return std::make_shared<TexturePage>(int(std::ceil(size.width / frostGrain)),
                                                 int(std::ceil(size.height / frostGrain)), nullptr);
        };
        frost.reset(new Frost{{page(), true}, {page(), false}, {}, {}, {}, {}, {}});
        frost->picture = wholeOf(frost->seen.page, size);
        frost->halfBlurred = wholeOf(frost->between.page, size);
        frost->screen = screenOf(*frost->seen.page, size);
        frost->down = blurring(frost->picture, frostBlur * frostGrain, true);
        frost->across = blurring(frost->halfBlurred, frostBlur * frostGrain, false, frostSaturation);
    }

    // Pixels count how many stencils let them show. Things are drawn where all do.
    void applyStencil() const {
        if (stencils == 0) return gl.Disable(GL_STENCIL_TEST);
        gl.Enable(GL_STENCIL_TEST);
        gl.StencilFunc(GL_EQUAL, stencils, 0xFF);
        gl.StencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    }

    void fillScreen(const Frame& with, const Effect* through = nullptr) {
        clips.push_back({{0, 0, screen.visible.width, screen.visible.height}, 0});
        quad(with, {}, clips.back().bounds, with.left, with.top, with.right, with.bottom,
             {{255, 255, 255, 255}, 0, through});
        clips.pop_back();
        flush();
    }

    void letters(const TextLayout& layout, const TextLayout::Row& row, const Affine& world, bool resting,
                 double pixelSize, double outline, const Paint& paint) {
        const double perX = screen.viewport.width / screen.visible.width,
                     perY = screen.viewport.height / screen.visible.height;
        const double unit = layout.how.size / pixelSize;  // of the text's own space, a pixel of the letter pictures
        for (std::uint32_t i = row.first; i < row.last; ++i) {
            const TextLayout::Letter& letter = layout.letters[i];
            if (letter.glyph == 0) continue;
            const GlyphCache::Entry& glyph = glyphs.find(letter.glyph, pixelSize, outline / unit);
            const Frame& frame = glyph.frame;
            if (!frame) continue;
            const Vec2 pen{double(row.x) + letter.x, row.baseline};
            if (resting) {
                const Vec2 at = world.apply(pen);
                const double x = std::round(at.x * perX) + glyph.left, y = std::round(at.y * perY) + glyph.top;
                const Size size = frame.size();
                quad(frame, {}, {x / perX, (y - size.height) / perY, size.width / perX, size.height / perY}, frame.left,
                     frame.top, frame.right, frame.bottom, paint);
            } else {
                const Size size = frame.size();
                quad(frame, world,
                     {pen.x + glyph.left * unit, pen.y + (glyph.top - size.height) * unit, size.width * unit,
                      size.height * unit},
                     frame.left, frame.top, frame.right, frame.bottom, paint);
            }
        }
    }
};

Renderer::Renderer(Textures& textures) : impl(std::make_unique<Impl>(textures)) {}

Renderer::~Renderer() = default;

void Renderer::begin(const Screen& screen, Color background) {
    impl->startFrame();
    impl->aimAndEmpty(screen, background, 1);
}

void Renderer::end() {
    impl->flush();
    calls = impl->calls;
}

bool Renderer::repaint(const Screen& screen, const std::function<void()>& draw) {
    Impl& r = *impl;
    r.startFrame();
    const int width = int(screen.viewport.width), height = int(screen.viewport.height);
    if (!r.lastFrame || r.lastFrame->page->width != width || r.lastFrame->page->height != height) {
        r.lastFrame.emplace(std::make_shared<TexturePage>(width, height, nullptr), true);
        r.lastFrame->page->keepSharp();
        r.lastPicture = Impl::wholeOf(r.lastFrame->page, screen.visible);
        r.changes.forget();
    }
    r.lastFrame->enter();
    r.aim(Impl::screenOf(*r.lastFrame->page, screen.visible));
    r.changes.begin(width, height);
    r.keeping = true;
    draw();
    const bool changed = !r.keeping || r.drawKept();
    end();
    r.lastFrame->leave();
    if (!changed) return false;

    r.aimAndEmpty(screen, {0, 0, 0, 255}, 1);
    gl.Disable(GL_BLEND);
    r.fillScreen(r.lastPicture);
    gl.Enable(GL_BLEND);
    return true;
}

void Renderer::repaintAll() { impl->changes.forget(); }

void Renderer::sprite(const Frame& frame, const Affine& world, const Rect& rect, Color tint, double opacity,
                      const SpriteStyle& style) {
    if (!impl->hasArrived(frame)) return;
    const auto paint = Impl::paint(tint, opacity, style);
    if (!paint) return;
    float left = frame.left, right = frame.right, top = frame.top, bottom = frame.bottom;
    if (style.flipX) std::swap(left, right);
    if (style.flipY) std::swap(top, bottom);
    impl->quad(frame, impl->settled(world, rect), rect, left, top, right, bottom, *paint);
}

void Renderer::nineSlice(const Frame& frame, const Rect& middle, const Affine& world, const Rect& rect, Color tint,
                         double opacity, const SpriteStyle& style) {
    if (!shows(world, rect) || !impl->hasArrived(frame)) return;
    const auto paint = Impl::paint(tint, opacity, style);
    if (!paint) return;

    // Along one axis: where the three parts end on the screen and in the texture.
    struct Ends {
        double place[4];
        float texture[4];
    };
    const auto ends = [](double start, double length, double near, double far, double art, float from, float to,
                         bool flip) {
        near = std::clamp(near, 0.0, art);
        far = std::clamp(far, 0.0, art - near);
        const float perPixel = (to - from) / float(art);
        Ends e{{}, {from, from + float(near) * perPixel, to - float(far) * perPixel, to}};
        if (flip) {
            std::reverse(std::begin(e.texture), std::end(e.texture));
            std::swap(near, far);
        }
        const double shrink = std::min(1.0, length / std::max(near + far, 1e-9));
        e.place[0] = start;
        e.place[1] = start + near * shrink;
        e.place[2] = start + length - far * shrink;
        e.place[3] = start + length;
        return e;
    };
    const Affine placed = impl->settled(world, rect);
    const Size art = frame.size();
    const Ends x =
        ends(rect.x, rect.width, middle.x, art.width - middle.right(), art.width, frame.left, frame.right, style.flipX);
    const Ends y = ends(rect.y, rect.height, art.height - middle.top(), middle.y, art.height, frame.bottom, frame.top,
                        style.flipY);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Rect part{x.place[column], y.place[row], x.place[column + 1] - x.place[column],
                            y.place[row + 1] - y.place[row]};
            if (part.width <= 0 || part.height <= 0) continue;
            impl->quad(frame, placed, part, x.texture[column], y.texture[row + 1], x.texture[column + 1],
                       y.texture[row], *paint);
        }
}

void Renderer::rectangle(const Affine& world, const Rect& rect, Color color, double opacity) {
    const Frame& white = impl->white;
    sprite(white.cut({1, 1, 2, 2}), world, rect, color, opacity);
}

void Renderer::mesh(const Frame& frame, const Affine& world, std::span<const Vertex> vertices,
                    std::span<const std::uint16_t> triangles, Color tint, double opacity, const SpriteStyle& style) {
    if (!impl->hasArrived(frame) || triangles.empty()) return;
    const auto paint = Impl::paint(tint, opacity, style);
    if (!paint) return;
    std::vector<Corner>& corners = impl->meshCorners;
    corners.clear();
    for (const Vertex& vertex : vertices)
        corners.push_back(corner(world, vertex.at.x, vertex.at.y,
                                 frame.left + (frame.right - frame.left) * float(vertex.picture.x),
                                 frame.top + (frame.bottom - frame.top) * float(vertex.picture.y)));

    // Unclipped, as figures nearly always are, the corners are shared.
    if (impl->clips.size() == 1 && corners.size() < mostVertices) {
        const auto unit = impl->ready(frame.place->page, paint->effect, corners.size());
        if (!unit) return;
        const std::size_t first = impl->vertices.size();
        impl->add(corners, *paint, *unit);
        std::uint16_t* next = impl->indices.grow(triangles.size());
        for (const std::uint16_t index : triangles) *next++ = std::uint16_t(first + index);
        return;
    }
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const Corner triangle[] = {corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]};
        impl->convex(triangle, frame.place->page, *paint);
    }
}

void Renderer::text(const TextLayout& layout, const Affine& world, Color tint, double opacity) {
    const TextStyle& style = layout.how;
    if (opacity <= 0 || style.size <= 0) return;
    if (impl->beyondFrost) return;  // nothing would be left of letters
    const auto mixed = [&](Color color) {
        const auto part = [](int a, int b) { return std::uint8_t((a * b + 127) / 255); };
        return Impl::Paint{premultiplied(
            {part(color.r, tint.r), part(color.g, tint.g), part(color.b, tint.b), part(color.a, tint.a)}, opacity)};
    };

    // At rest, letters are painted at their size on the screen and stand on whole pixels. In motion, those of the
    // unscaled text are stretched along: painting each step anew would cost time, and whole steps would tremble.
    const bool isNew = layout.lastWorld.determinant() == 0;
    const bool same = world == layout.lastWorld || (isNew && world.a == 1 && world.d == 1);
    layout.lastWorld = world;
    const double scale = std::hypot(world.c, world.d);
    const bool resting = same && world.b == 0 && world.c == 0 && world.a == world.d && world.a > 0;
    const double perUnit = impl->screen.viewport.height / impl->screen.visible.height;
    const double wanted = style.size * perUnit * (same ? scale : 1);
    const double pixelSize = std::clamp(wanted, 1.0, largestLetter);
    const bool exact = resting && pixelSize == wanted;

    const double reach = style.size + style.outline;
    const auto pass = [&](double outline, const Impl::Paint& paint) {
        for (const TextLayout::Row& row : layout.rows)
            if (shows(world, {row.x - reach, row.baseline - reach, row.width + 2 * reach, 2 * reach + style.size}))
                impl->letters(layout, row, world, exact, pixelSize, outline, paint);
    };
    // A dark outline would only clog dark letters.
    const auto isDark = [](Color color) { return 3 * color.r + 6 * color.g + color.b < 1150; };
    if (style.outline > 0 && !(isDark(style.color) && isDark(style.outlineColor)))
        pass(style.outline, mixed(style.outlineColor));
    pass(0, mixed(style.color));
}

void Renderer::pushClip(const Affine& world, const Rect& rect) {
    std::vector<Clip>& clips = impl->clips;
    Clip clip = clips.back();
    clip.bounds = common(clip.bounds, world.apply(rect));
    if (!upright(world)) {
        const Vec2 p[] = {world.apply(Vec2{rect.x, rect.y}), world.apply(Vec2{rect.right(), rect.y}),
                          world.apply(Vec2{rect.right(), rect.top()}), world.apply(Vec2{rect.x, rect.top()})};
        const double side = world.determinant() < 0 ? -1 : 1;
        impl->planes.resize(clip.planes);
        for (int i = 0; i < 4; ++i) {
            const Vec2 from = p[i], along = p[(i + 1) % 4] - from;
            impl->planes.push_back({-along.y * side, along.x * side, (along.y * from.x - along.x * from.y) * side});
        }
        clip.planes += 4;
    }
    clips.push_back(clip);
}

void Renderer::fadeClip(const Affine& world, Vec2 from, Vec2 to, double before, double after) {
    const auto fade = [&](Vec2 end, Vec2 other, double length) {
        const Vec2 at = world.apply(end), way = world.apply(other) - at;
        if (length <= 0 || way.length() == 0) return HalfPlane{0, 0, 1};
        const Vec2 rise = way * ((other - end).length() / (length * way.length() * way.length()));
        return HalfPlane{rise.x, rise.y, 1 - rise.x * at.x - rise.y * at.y};
    };
    impl->clips.back().fades = {fade(from, to, before), fade(to, from, after)};
}

void Renderer::popClip() {
    if (impl->clips.size() > 1) impl->clips.pop_back();
}

bool Renderer::shows(const Affine& world, const Rect& rect) const {
    const Rect seen = common(impl->clips.back().bounds, world.apply(rect));
    return seen.width > 0 && seen.height > 0;
}

void Renderer::pushStencil(bool inverted, const std::function<void()>& stencil) {
    Impl& r = *impl;
    if (r.keeping) {  // stencils can't wait: this frame is drawn whole, as it comes
        r.changes.forget();
        r.drawKept();
    }
    r.flush();
    gl.Enable(GL_STENCIL_TEST);
    gl.ColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    if (inverted) {
        gl.StencilFunc(GL_EQUAL, r.stencils, 0xFF);
        gl.StencilOp(GL_KEEP, GL_KEEP, GL_INCR);
        r.fillScreen(r.white);
    }
    gl.StencilFunc(GL_EQUAL, r.stencils + inverted, 0xFF);
    gl.StencilOp(GL_KEEP, GL_KEEP, inverted ? GL_DECR : GL_INCR);
    r.drawingStencil = true;
    stencil();
    r.flush();
    r.drawingStencil = false;
    gl.ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    ++r.stencils;
    r.applyStencil();
}

void Renderer::popStencil() {
    Impl& r = *impl;
    if (r.stencils == 0) return;
    r.flush();
    --r.stencils;
    if (r.stencils > 0) {
        gl.ColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        gl.StencilFunc(GL_LESS, r.stencils, 0xFF);
        gl.StencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
        r.fillScreen(r.white);
        gl.ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    } else {
        gl.Clear(GL_STENCIL_BUFFER_BIT);
    }
    r.applyStencil();
}

Frame Renderer::capture(Size visible, double pixelsPerUnit, const std::function<void()>& draw) {
    Impl& r = *impl;
    r.flush();
    while (!r.textures.receive(1)) {  // what is missing now would be missing for good
    }
    const Screen screen = r.screen;
    const auto clips = r.clips;
    const auto planes = r.planes;
    const int stencils = r.stencils;
    const bool keeping = std::exchange(r.keeping, false);

    const int width = std::max(1, int(std::lround(visible.width * pixelsPerUnit)));
    const int height = std::max(1, int(std::lround(visible.height * pixelsPerUnit)));
    const auto page = std::make_shared<TexturePage>(width, height, nullptr);
    Canvas canvas(page, true);
    canvas.enter();
    r.aimAndEmpty(Impl::screenOf(*page, visible), {0, 0, 0, 0}, 0);
    draw();
    r.flush();
    canvas.leave();
    r.screen = screen;
    r.clips = clips;
    r.planes = planes;
    r.stencils = stencils;
    r.keeping = keeping;
    r.viewport();
    r.applyStencil();
    return Impl::wholeOf(page, visible);
}

Picture Renderer::read(const Frame& frame) const {
    if (!frame) return {};
    const TexturePage& page = *frame.place->page;
    const auto pixel = [](float share, int length) { return int(std::lround(share * float(length))); };
    const int x = pixel(frame.left, page.width), low = pixel(std::min(frame.top, frame.bottom), page.height);
    const int width = pixel(frame.right, page.width) - x,
              height = pixel(std::max(frame.top, frame.bottom), page.height) - low;
    Picture picture{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
    Canvas canvas(frame.place->page, false);
    canvas.enter();
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.ReadPixels(x, low, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    canvas.leave();
    if (frame.top > frame.bottom) picture.turnOver();
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
        std::uint8_t* p = &picture.pixels[i];
        for (int part = 0; part < 3 && p[3] > 0; ++part) p[part] = std::uint8_t(std::min(255, p[part] * 255 / p[3]));
    }
    return picture;
}

Frame Renderer::blurred(const Frame& frame, double strength) {
    if (!frame) return {};
    const auto pass = [&](const Frame& from, bool vertical) {
        const Effect effect = impl->blurring(from, strength, vertical);
        const double pixelsPerUnit = (from.right - from.left) * from.place->page->width / from.size().width;
        return capture(from.size(), pixelsPerUnit, [&] { impl->fillScreen(from, effect.program ? &effect : nullptr); });
    };
    return pass(pass(frame, true), false);
}

void Renderer::beginFrost() {
    Impl& r = *impl;
    r.flush();
    r.prepareFrost();
    r.beyondFrost = {r.screen, std::exchange(r.keeping, false)};
    r.frost->seen.enter();
    r.aimAndEmpty(r.frost->screen, {0, 0, 0, 255}, 1);
}

std::uint64_t Renderer::endFrost() {
    Impl& r = *impl;
    Impl::Frost& frost = *r.frost;
    r.flush();
    const auto pass = [&r](const Frame& from, Effect& through) {
        std::swap(r.effect, through);  // a copy would allocate
        r.fillScreen(from, r.effect.program ? &r.effect : nullptr);
        std::swap(r.effect, through);
    };
    frost.between.enter();
    pass(frost.picture, frost.down);
    frost.between.leave();
    pass(frost.halfBlurred, frost.across);
    frost.seen.leave();
    frost.seen.page->revise();
    std::tie(r.screen, r.keeping) = *std::exchange(r.beyondFrost, std::nullopt);
    r.viewport();
    r.frostAge = 0;
    return ++r.frostTicket;
}

bool Renderer::keepsFrost(std::uint64_t ticket) const {
    return impl->frost && ticket == impl->frostTicket && impl->frostAge < frostFrames;
}

void Renderer::frost() { impl->fillScreen(impl->frost->picture); }

std::shared_ptr<const Program> Renderer::program(const std::string& name, const std::string& vertex,
                                                 const std::string& fragment) {
    if (auto known = program(name)) return known;
    std::shared_ptr<const Program> made = Program::compile(name, vertex, fragment);
    if (!made) made = impl->programs.at("pRemoveGrayProgram");
    return impl->programs[name] = made;
}

std::shared_ptr<const Program> Renderer::program(const std::string& name) const {
    const auto known = impl->programs.find(name);
    return known == impl->programs.end() ? nullptr : known->second;
}

}  // namespace engine
