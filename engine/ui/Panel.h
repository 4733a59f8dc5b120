#pragma once

#include "engine/ui/Image.h"

namespace engine {

// An area with a solid or pictured background that can clip what it holds.
class Panel : public Widget {
public:
    // Its opacity counts on top of the node's own: 255 shows it whole.
    void setBackground(Color color, double opacity = 255);
    void setBackgroundOpacity(double opacity) { fillOpacity = opacity; }
    void setBackgroundPicture(const std::string& path, std::optional<Rect> middle = {});
    void setClipping(bool on) { clipping = on; }
    bool isClipping() const override { return clipping; }
    bool isSolid() const override;
    // While its colour is a shade that lets things through, they are out of focus.
    void setFrosted(bool on) { frosted = on; }
    bool isShade() const override { return fillOpacity > 0 && !clipping; }
    bool isFrosted() const override { return frosted && isShade(); }

    void visit(Renderer& renderer, const Affine& parent, double opacity) override;
    bool cutsOff(Vec2 point) const override { return clipping && !hits(point); }

protected:
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Color fill{0, 0, 0};
    double fillOpacity = 0;
    Art picture;
    std::optional<Rect> pictureMiddle;
    bool clipping = false, frosted = false;
};

}  // namespace engine
