#pragma once

#include "engine/text/TextLayout.h"
#include "engine/ui/Widget.h"

namespace engine {

// A text in one style. Its size follows the string, unless the style gives it an area, and is known at once.
class Label : public Widget {
public:
    Label() { setAnchor({0.5, 0.5}); }
    explicit Label(std::string text, TextStyle style = {});

    void setText(std::string text);
    const std::string& text() const { return string; }
    void setStyle(TextStyle style);
    const TextStyle& style() const { return how; }
    // Changes one thing of the style: label.change([](auto& style) { style.size = 30; }).
    template <class Change>
    void change(Change&& edit) {
        TextStyle style = how;
        edit(style);
        setStyle(std::move(style));
    }
    void setFont(const std::string& font) {
        change([&](TextStyle& style) { style.font = font; });
    }
    void setFontSize(double size) {
        change([&](TextStyle& style) { style.size = size, style.shrunk = 0; });
    }
    void setColor(Color color) {
        change([&](TextStyle& style) { style.color = color; });
    }
    void setOutline(Color color, double width) {
        change([&](TextStyle& style) { style.outlineColor = color, style.outline = width; });
    }
    void setSpacing(double spacing) {
        change([&](TextStyle& style) { style.spacing = spacing; });
    }
    // Gives the text a fixed area to wrap in. With an empty one, its size follows the string again.
    void setArea(Size area) {
        change([&](TextStyle& style) { style.area = area; });
    }
    const TextLayout& layout() const { return lines; }
    // Makes a line bold until the text is next laid out.
    void embolden(std::size_t line) { lines.embolden(line); }

protected:
    void draw(Renderer& renderer, const Affine& world, double opacity) override;

private:
    void lay();

    std::string string;
    TextStyle how;
    TextLayout lines;
};

// The text widget of layouts: a label that screens may also make touchable.
class Text : public Label {
public:
    using Label::Label;
};

}  // namespace engine
