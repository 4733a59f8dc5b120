#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace engine {

// A button with three pictures and a title, each optional. Without a pressed picture, the normal one stays. A dim
// button (see setBright()) shows its disabled picture, or else the normal one in grey and pale.
class Button : public PictureWidget {
public:
    Button() { setTouchEnabled(true); }
    explicit Button(const std::string& normal, const std::string& pressed = "", const std::string& disabled = "");

    void load(const std::string& normal, const std::string& pressed = "", const std::string& disabled = "");
    void loadNormal(const std::string& path);
    void loadPressed(const std::string& path) { pressed.load(path); }
    void loadDisabled(const std::string& path) { disabled.load(path); }
    const std::string& path() const { return normal.path; }

    void setTitle(std::string text) { titleLabel().setText(std::move(text)); }
    std::string title() const { return label ? label->text() : ""; }
    Label& titleLabel();
    bool hasTitle() const { return static_cast<bool>(label); }

    void visit(Renderer& renderer, const Affine& parent, double opacity) override;

protected:
    const Frame& mainFrame() const override { return normal.frame; }
    void held(const Touch&) override { down = true; }
    void dragged(const Touch& touch) override { down = hits(touch.position); }
    void released(const Touch&, bool on, const std::function<void()>& tell) override;
    void onLeave() override;
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Art normal, pressed, disabled;
    Ref<Label> label;  // not a child, so that lookups never find it
    bool down = false;
};

// A box that turns on and off with each tap. Setting it by code reports nothing.
class CheckBox : public PictureWidget {
public:
    CheckBox() { setTouchEnabled(true); }

    struct Pictures {
        std::string background, held, mark, disabledBackground, disabledMark;
    };
    void load(const Pictures& pictures);
    void loadBackground(const std::string& path);
    void loadHeld(const std::string& path) { heldBackground.load(path); }
    void loadMark(const std::string& path) { mark.load(path); }
    const Frame& shownFrame() const;

    void setSelected(bool on);
    bool isSelected() const { return selected; }
    // Called after a tap has changed the box.
    void onSelect(std::function<void(bool selected)> callback) { whenSelected = std::move(callback); }

protected:
    const Frame& mainFrame() const override { return background.frame; }
    void held(const Touch&) override { down = true; }
    void dragged(const Touch& touch) override { down = hits(touch.position); }
    void released(const Touch&, bool on, const std::function<void()>& tell) override;
    void onLeave() override;
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    Art background, heldBackground, mark, disabledBackground, disabledMark;
    std::function<void(bool)> whenSelected;
    bool selected = false, down = false;
    int changes = 0;
};

}  // namespace engine
