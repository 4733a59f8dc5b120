#include "engine/ui/Panel.h"

namespace engine {

void Panel::setBackground(Color color, double opacity) {
    fill = color;
    fillOpacity = opacity;
}

void Panel::setBackgroundPicture(const std::string& path, std::optional<Rect> middle) {
    picture.load(path);
    pictureMiddle = middle;
}

bool Panel::isSolid() const {
    return (fillOpacity >= 255 && fill.a == 255) || (picture.frame.isSolid() && tint().a == 255);
}

void Panel::visit(Renderer& renderer, const Affine& parent, double opacity) {
    if (!clipping) return Widget::visit(renderer, parent, opacity);
    if (!isVisible()) return;
    renderer.pushClip(parent * toParent(), area());
    Widget::visit(renderer, parent, opacity);
    renderer.popClip();
}

void Panel::draw(Renderer& renderer, const Affine& world, double opacity) {
    if (fillOpacity > 0) renderer.rectangle(world, area(), fill, opacity * fillOpacity / 255);
    picture.draw(renderer, world, area(), pictureMiddle, tint(), opacity);
}

}  // namespace engine
