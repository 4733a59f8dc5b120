// Drawing without a graphics card: a frame is first collected as a whole, and then painted only where it differs from
// the last one.
#include <bit>

#include "engine/draw/Batching.h"

namespace engine {

bool Renderer::repaint(const Screen& screen, const std::function<void()>& draw) {
    Impl& r = *impl;
    r.startFrame();
    const int width = int(screen.viewport.width), height = int(screen.viewport.height);
    if (!r.lastFrame || r.lastFrame->page->width != width || r.lastFrame->page->height != height ||
        !(r.lastPicture.size() == screen.visible)) {
        r.lastFrame.emplace(std::make_shared<TexturePage>(width, height, nullptr));
        r.lastFrame->page->keepSharp();
        r.lastPicture = Impl::wholeOf(r.lastFrame->page, screen.visible);
        r.changes.forget();
    }
    r.lastFrame->enter();
    r.aim(Impl::screenOf(*r.lastFrame->page, screen.visible));
    r.changes.begin(width, height);
    r.keeping = true;
    draw();
    const bool changed = r.drawKept();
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

void Renderer::Impl::keep() {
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

bool Renderer::Impl::drawKept() {
    flush();
    keeping = false;
    const auto areas = changes.areas();
    const std::span batches(kept.data(), std::exchange(keptCount, 0));
    gl.Enable(GL_SCISSOR_TEST);
    gl.ClearColor(0, 0, 0, 1);
    for (const Rect& area : areas) {
        gl.Scissor(GLint(area.x), GLint(area.y), GLsizei(area.width), GLsizei(area.height));
        gl.Clear(GL_COLOR_BUFFER_BIT);
        for (Kept& batch : batches) drawPart(batch, area);
    }
    gl.Disable(GL_SCISSOR_TEST);
    for (Kept& batch : batches) batch.page = nullptr;
    return !areas.empty();
}

void Renderer::Impl::drawPart(Kept& batch, const Rect& area) {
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

}  // namespace engine
