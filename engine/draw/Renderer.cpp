#include "engine/draw/Renderer.h"

#include "engine/draw/Batching.h"

namespace engine {
namespace {

constexpr double largestLetter = 256;  // in pixels; larger letters are stretched
constexpr double boldness = 0.018;     // how far bold letters grow on every side, as a share of the font size

std::string fragmentText(std::size_t pages) {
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
    return text + "    gl_FragColor = texel * tint;\n}\n";
}

}  // namespace

const Program* Renderer::Impl::ownProgram() {
    const std::size_t size = pageCount <= 1 ? 0 : pageCount <= 2 ? 1 : pageCount <= 4 ? 2 : 3;
    auto& program = own[size];
    if (!program) {
        program = Program::compile("sprites", vertexText, fragmentText(std::size_t(1) << size));
        if (!program) return nullptr;
        program->use();
        for (std::size_t i = 0; i < std::size_t(1) << size; ++i)
            gl.Uniform1i(program->uniform("picture" + std::to_string(i)), GLint(i));
    }
    return program.get();
}

void Renderer::Impl::draw(const Program& program) {
    program.use();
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

void Renderer::Impl::letters(const TextLayout& layout, const TextLayout::Row& row, const Affine& world, bool resting,
                             double pixelSize, double outline, const Paint& paint) {
    const double perX = screen.viewport.width / screen.visible.width,
                 perY = screen.viewport.height / screen.visible.height;
    const double unit = layout.how.size / pixelSize;  // size of a letter picture's pixel in the text's own units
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

Renderer::Renderer(Textures& textures) : impl(std::make_unique<Impl>(textures)) {}

Renderer::~Renderer() = default;

void Renderer::renew() {
    Impl& r = *impl;
    r.glyphs.forget();
    std::ranges::fill(r.own, nullptr);
    r.frost = nullptr;
    r.lastFrame.reset();
    r.lastPicture = {};
    r.changes.forget();
    r.prepare();
}

void Renderer::begin(const Screen& screen, Color background) {
    impl->startFrame();
    impl->aimAndEmpty(screen, background, 1);
}

void Renderer::end() {
    impl->flush();
    calls = impl->calls;
}

void Renderer::sprite(const Frame& frame, const Affine& world, const Rect& rect, Color tint, double opacity,
                      const SpriteStyle& style) {
    const bool arrived = impl->hasArrived(frame);
    const auto paint = Impl::paint(tint, opacity, style);
    if (!paint || (!arrived && !impl->awaitBackdrop(frame, world.apply(rect)))) return;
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

    // The edges of the three parts along one axis, in the node's own space and in the texture.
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

void Renderer::text(const TextLayout& layout, const Affine& world, Color tint, double opacity) {
    const TextStyle& style = layout.how;
    if (opacity <= 0 || style.size <= 0) return;
    if (impl->beyondFrost) return;  // letters would be blurred beyond recognition
    const auto mixed = [&](Color color) {
        const auto part = [](int a, int b) { return std::uint8_t((a * b + 127) / 255); };
        return Impl::Paint{premultiplied(
            {part(color.r, tint.r), part(color.g, tint.g), part(color.b, tint.b), part(color.a, tint.a)}, opacity)};
    };

    // At rest, letters are painted at their final size and placed on whole pixels. In motion, the letters of the
    // unscaled text are stretched instead: painting new ones for every step would cost time, and moving by whole pixels
    // would look shaky.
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
                impl->letters(layout, row, world, exact, pixelSize, outline + (row.bold ? boldness * style.size : 0),
                              paint);
    };
    // A dark outline would only clog dark letters.
    const auto isDark = [](Color color) { return 3 * color.r + 6 * color.g + color.b < 1150; };
    if (style.outline > 0 && !(isDark(style.color) && isDark(style.outlineColor)))
        pass(style.outline, mixed(style.outlineColor));
    pass(0, mixed(layout.ink()));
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

std::shared_ptr<const Program> Renderer::program(const std::string& name, const std::string& vertex,
                                                 const std::string& fragment) {
    if (auto known = program(name)) return known;
    std::shared_ptr<const Program> made = Program::compile(name, vertex, fragment);
    if (!made) made = std::make_shared<Program>(Program::Kind::Plain);
    return impl->programs[name] = made;
}

std::shared_ptr<const Program> Renderer::program(const std::string& name) const {
    const auto known = impl->programs.find(name);
    return known == impl->programs.end() ? nullptr : known->second;
}

void Renderer::keep(const std::string& name, std::shared_ptr<const Program> program) {
    impl->programs[name] = std::move(program);
}

}  // namespace engine
