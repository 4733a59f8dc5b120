#include "engine/ui/Image.h"

#include "engine/draw/Graphics.h"

namespace engine {

void Art::load(const std::string& path) {
    this->path = path;
    frame = path.empty() ? Frame() : graphics().textures.frame(path);
}

void Art::draw(Renderer& renderer, const Affine& world, const Rect& rect, const std::optional<Rect>& middle, Color tint,
               double opacity, const SpriteStyle& style) const {
    if (!frame) return;
    if (middle)
        renderer.nineSlice(frame, *middle, world, rect, tint, opacity, style);
    else
        renderer.sprite(frame, world, rect, tint, opacity, style);
}

void PictureWidget::setOwnSize(bool on) {
    ownSize = on;
    fitToPicture();
}

void PictureWidget::setEffect(std::optional<Effect> effect) {
    this->effect = std::move(effect);
    style.effect = this->effect ? &*this->effect : nullptr;
}

void PictureWidget::fitToPicture() {
    if (ownSize && mainFrame()) setSize(mainFrame().size());
}

void Image::load(const std::string& path) {
    art.load(path);
    fitToPicture();
}

void Image::load(Frame frame) {
    art.load(std::move(frame));
    fitToPicture();
}

bool Image::isSolid() const { return art.frame.isSolid() && tint().a == 255 && !style.additive && !style.effect; }

void Image::draw(Renderer& renderer, const Affine& world, double opacity) {
    art.draw(renderer, world, area(), middle, tint(), opacity, style);
}

}  // namespace engine
