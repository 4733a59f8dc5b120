#pragma once

#include <optional>
#include <string>

#include "engine/draw/Renderer.h"
#include "engine/ui/Widget.h"

namespace engine {

// A picture and the path that it was loaded from. Images, buttons and bars draw these.
struct Art {
    std::string path;
    Frame frame;

    void load(const std::string& path);
    void load(Frame frame) { path.clear(), this->frame = std::move(frame); }
    // `middle` is the part that stretches, in the units of frame.size(), y down from the top. Without it, the whole
    // picture stretches.
    void draw(Renderer& renderer, const Affine& world, const Rect& rect, const std::optional<Rect>& middle, Color tint,
              double opacity, const SpriteStyle& style = {}) const;
};

// A widget that shows pictures. It has the size of its main picture, or a fixed one to which the picture is stretched.
class PictureWidget : public Widget {
public:
    PictureWidget() { setAnchor({0.5, 0.5}); }

    // While this is on, the widget takes its picture's size, now and at every load. It is on by default; a layout that
    // gives a size turns it off.
    void setOwnSize(bool on);
    void setMiddle(std::optional<Rect> middle) { this->middle = middle; }
    void setGrey(bool on) { style.grey = on; }
    // Draws with a custom shader, which then decides about tint and opacity. Empty: draws normally again.
    void setEffect(std::optional<Effect> effect);

protected:
    virtual const Frame& mainFrame() const = 0;
    void fitToPicture();

    std::optional<Rect> middle;
    SpriteStyle style;
    std::optional<Effect> effect;

private:
    bool ownSize = true;
};

// A picture, loaded by path at run time. The empty path clears it; size, children and touch stay.
class Image : public PictureWidget {
public:
    Image() = default;
    explicit Image(const std::string& path) { load(path); }

    void load(const std::string& path);
    void load(Frame frame);
    const std::string& path() const { return art.path; }
    const Frame& frame() const { return art.frame; }
    // Mirrors the picture and the children. This stays when another picture is loaded.
    void setFlip(bool x, bool y = false) { setMirror(x, y); }
    void setAdditive(bool on) { style.additive = on; }
    bool isSolid() const override;

protected:
    const Frame& mainFrame() const override { return art.frame; }
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Art art;
};

}  // namespace engine
