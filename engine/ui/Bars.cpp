#include "engine/ui/Bars.h"

#include "engine/scene/Guard.h"

namespace engine {

// ---- LoadingBar ----

void LoadingBar::load(const std::string& path) {
    art.load(path);
    fitToPicture();
}

void LoadingBar::draw(Renderer& renderer, const Affine& world, double opacity) {
    const double filled = std::clamp(share, 0.0, 100.0) / 100;
    if (!art.frame || filled == 0) return;
    Rect rect = area();
    const double width = rect.width * filled;
    if (fromRight) rect.x = rect.width - width;
    rect.width = width;
    if (middle) return art.draw(renderer, world, rect, middle, tint(), opacity, style);
    const Size whole = art.frame.size();
    const Rect part{fromRight ? whole.width * (1 - filled) : 0, 0, whole.width * filled, whole.height};
    renderer.sprite(art.frame.cut(part), world, rect, tint(), opacity, style);
}

// ---- Slider ----

void Slider::load(const std::string& barPath, const std::string& fillPath, const std::string& knobPath,
                  const std::string& heldKnobPath) {
    bar.load(barPath);
    fill.load(fillPath);
    knob.load(knobPath);
    heldKnob.load(heldKnobPath);
    fitToPicture();
}

Rect Slider::knobArea() const {
    const Size extent = knob.frame.size();
    return {size().width * share / 100 - extent.width / 2, size().height / 2 - extent.height / 2, extent.width,
            extent.height};
}

bool Slider::hits(Vec2 point) const { return knobArea().contains(fromWorld(point)); }

void Slider::report(Event event) {
    const auto callback = whenSlid;
    if (callback) guarded("a slider handler", [&] { callback(event); });
}

void Slider::held(const Touch& touch) { grip = fromWorld(touch.position).x - size().width * share / 100; }

void Slider::dragged(const Touch& touch) {
    const double before = share;
    if (size().width > 0) setPercent((fromWorld(touch.position).x - grip) / size().width * 100);
    if (share != before) report(Event::changed);
}

void Slider::released(const Touch&, bool on, const std::function<void()>& tell) {
    tell();
    report(on ? Event::released : Event::cancelled);
}

void Slider::draw(Renderer& renderer, const Affine& world, double opacity) {
    bar.draw(renderer, world, area(), middle, tint(), opacity, style);
    if (fill.frame && share > 0) {
        const Size whole = fill.frame.size();
        const Rect rect{0, (size().height - whole.height) / 2, size().width * share / 100, whole.height};
        renderer.sprite(fill.frame.cut({0, 0, whole.width * share / 100, whole.height}), world, rect, tint(), opacity,
                        style);
    }
    (isHeld() && heldKnob.frame ? heldKnob : knob).draw(renderer, world, knobArea(), {}, tint(), opacity, style);
}

// ---- DigitLabel ----

namespace {

// Returns the width of a character, in cells. A sign between a digit and a group of three separates thousands, and
// needs less room than a digit.
double cellsFor(std::string_view text, std::size_t at) {
    const std::size_t nextSign = std::min(text.find_first_of("./", at + 1), text.size());
    return at > 0 && text[at] < '0' && nextSign == at + 4 ? 0.45 : 1;
}

}  // namespace

void DigitLabel::load(const std::string& path, double cellWidth, double cellHeight) {
    strip.load(path);
    cell = {cellWidth, cellHeight};
    setText(string);
}

void DigitLabel::setText(std::string text) {
    string = std::move(text);
    double cells = 0;
    for (std::size_t i = 0; i < string.size(); ++i) cells += cellsFor(string, i);
    setSize({cell.width * cells, cell.height});
}

void DigitLabel::draw(Renderer& renderer, const Affine& world, double opacity) {
    if (!strip.frame) return;
    double pen = 0;
    for (std::size_t i = 0; i < string.size(); ++i) {
        const double room = cellsFor(string, i) * cell.width, x = pen + (room - cell.width) / 2;
        pen += room;
        const double left = (string[i] - '.') * cell.width;
        if (left < 0 || left + cell.width > strip.frame.size().width + 0.5) continue;
        renderer.sprite(strip.frame.cut({left, 0, cell.width, cell.height}), world, {x, 0, cell.width, cell.height},
                        tint(), opacity);
    }
}

}  // namespace engine
