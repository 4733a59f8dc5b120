#pragma once

#include "engine/ui/Image.h"

namespace engine {

// An area with a solid or pictured background that can clip its children.
class Panel : public Widget {
public:
    // `opacity` is multiplied by the node's own; at 255, the background is as opaque as the node.
    void setBackground(Color color, double opacity = 255);
    void setBackgroundOpacity(double opacity) { fillOpacity = opacity; }
    void setBackgroundPicture(const std::string& path, std::optional<Rect> middle = {});
    void setClipping(bool on) { clipping = on; }
    bool isClipping() const override { return clipping; }
    bool isSolid() const override;
    // Blurs everything behind the panel while it is a shade: see Node::isShade().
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
