#pragma once

#include "engine/ui/Image.h"

namespace engine {

// A bar that fills from one side. The percentage may be a fraction. Below 0 the bar is empty, above 100 it is full.
class LoadingBar : public PictureWidget {
public:
    void load(const std::string& path);
    void setPercent(double percent) { share = percent; }
    double percent() const { return share; }
    void setFromRight(bool on) { fromRight = on; }

protected:
    const Frame& mainFrame() const override { return art.frame; }
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Art art;
    double share = 100;
    bool fromRight = false;
};

// A bar with a knob to drag. Only the knob takes touches; setting the percent by code reports nothing.
class Slider : public PictureWidget {
public:
    enum class Event { changed, released, cancelled };

    Slider() { setTouchEnabled(true); }
    void load(const std::string& bar, const std::string& fill, const std::string& knob,
              const std::string& heldKnob = "");
    void setPercent(double percent) { share = std::clamp(percent, 0.0, 100.0); }
    double percent() const { return share; }
    void onSlide(std::function<void(Event)> callback) { whenSlid = std::move(callback); }
    bool hits(Vec2 point) const override;

protected:
    const Frame& mainFrame() const override { return bar.frame; }
    void held(const Touch& touch) override;
    void dragged(const Touch& touch) override;
    void released(const Touch& touch, bool on, const std::function<void()>& tell) override;
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Rect knobArea() const;
    void report(Event event);

    Art bar, fill, knob, heldKnob;
    std::function<void(Event)> whenSlid;
    double share = 0, grip = 0;
};

// A number whose characters are cut from a strip of cells. The cells are in the order of character codes, beginning
// with ".".
class DigitLabel : public Widget {
public:
    DigitLabel() { setAnchor({0.5, 0.5}); }
    void load(const std::string& strip, double cellWidth, double cellHeight);
    void setText(std::string text);
    const std::string& text() const { return string; }

protected:
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Art strip;
    Size cell;
    std::string string;
};

}  // namespace engine
