#include "engine/ui/Text.h"

#include "engine/draw/Renderer.h"

namespace engine {

Label::Label(std::string text, TextStyle style) : Label() {
    how = std::move(style);
    setText(std::move(text));
}

void Label::setText(std::string text) {
    if (text == string && !string.empty()) return;
    string = std::move(text);
    lay();
}

void Label::setStyle(TextStyle style) {
    if (style == how) return;
    TextStyle recolored = how;
    recolored.color = style.color;
    recolored.outlineColor = style.outlineColor;
    const bool onlyColors = recolored == style;
    how = std::move(style);
    if (onlyColors)
        lines.recolor(how.color, how.outlineColor);
    else
        lay();
}

void Label::lay() {
    lines = TextLayout(string, how);
    setSize(lines.size());
}

void Label::draw(Renderer& renderer, const Affine& world, double opacity) {
    renderer.text(lines, world, tint(), opacity);
}

}  // namespace engine
