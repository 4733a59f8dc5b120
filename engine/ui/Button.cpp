#include "engine/ui/Button.h"

#include "engine/scene/Guard.h"

namespace engine {

namespace {
constexpr double mostGrowth = 1.7;  // of a button's ends; enlarged further, they would look blurred
constexpr Color offTint{255, 243, 226};
constexpr double offOpacity = 0.62;
}  // namespace

Button::Button(const std::string& normal, const std::string& pressed, const std::string& disabled) : Button() {
    load(normal, pressed, disabled);
}

void Button::load(const std::string& normal, const std::string& pressed, const std::string& disabled) {
    loadNormal(normal);
    loadPressed(pressed);
    loadDisabled(disabled);
}

void Button::loadNormal(const std::string& path) {
    normal.load(path);
    fitToPicture();
}

Label& Button::titleLabel() {
    if (!label) label = make<Label>();
    return *label;
}

void Button::released(const Touch&, bool, const std::function<void()>& tell) {
    down = false;
    tell();
}

void Button::onLeave() {
    PictureWidget::onLeave();
    down = false;
}

// A dim button pales together with its title, unless it has a disabled picture.
void Button::visit(Renderer& renderer, const Affine& parent, double opacity) {
    PictureWidget::visit(renderer, parent, isBright() || disabled.frame ? opacity : opacity * offOpacity);
}

void Button::draw(Renderer& renderer, const Affine& world, double opacity) {
    SpriteStyle look = style;
    Color color = tint();
    const Art* art = &normal;
    if (!isBright()) {
        if (disabled.frame)
            art = &disabled;
        else
            look.grey = true, color = offTint;
    } else if (down && pressed.frame) {
        art = &pressed;
    }
    // The edges of the picture, such as its round ends, grow with the button's height, so that buttons of all sizes
    // have one shape.
    const double own = art->frame.size().height;
    const double growth = middle && own > 0 ? std::clamp(size().height / own, 1 / mostGrowth, mostGrowth) : 1;
    art->draw(renderer, world * Affine{growth, 0, 0, growth, 0, 0},
              {0, 0, size().width / growth, size().height / growth}, middle, color, opacity, look);
    if (!label) return;
    label->setPosition(size().width / 2, size().height / 2);
    label->visit(renderer, world, opacity);
}

// ---- CheckBox ----

void CheckBox::load(const Pictures& pictures) {
    loadBackground(pictures.background);
    loadHeld(pictures.held);
    loadMark(pictures.mark);
    disabledBackground.load(pictures.disabledBackground);
    disabledMark.load(pictures.disabledMark);
}

void CheckBox::loadBackground(const std::string& path) {
    background.load(path);
    fitToPicture();
}

const Frame& CheckBox::shownFrame() const { return selected && mark.frame ? mark.frame : background.frame; }

void CheckBox::setSelected(bool on) {
    selected = on;
    ++changes;
}

void CheckBox::released(const Touch&, bool on, const std::function<void()>& tell) {
    down = false;
    const int before = changes;
    tell();
    // If the touch handler has called setSelected(), its choice stays.
    if (!on || changes != before) return;
    setSelected(!selected);
    const auto callback = whenSelected;
    if (callback) guarded("a select handler", [&] { callback(selected); });
}

void CheckBox::onLeave() {
    PictureWidget::onLeave();
    down = false;
}

void CheckBox::draw(Renderer& renderer, const Affine& world, double opacity) {
    const auto show = [&](const Art& art, bool grey) {
        SpriteStyle look = style;
        look.grey |= grey;
        art.draw(renderer, world, area(), middle, tint(), opacity, look);
    };
    const bool dim = !isBright();
    if (dim)
        show(disabledBackground.frame ? disabledBackground : background, !disabledBackground.frame);
    else
        show(down && heldBackground.frame ? heldBackground : background, false);
    if (selected) show(dim && disabledMark.frame ? disabledMark : mark, dim && !disabledMark.frame);
}

}  // namespace engine
