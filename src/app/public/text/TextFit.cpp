#include "app/public/text/TextFit.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

using namespace engine;

namespace {

TextStyle fitted(const std::string& text, TextStyle style, Size area, double smallest) {
    style.shrinkTo(style.size + style.shrunk);  // its original size, in case it has shrunk for another text
    style.area = {area.width, 0};               // as high as its lines
    while (style.size > smallest && TextLayout(text, style).size().height > area.height) style.shrinkTo(style.size - 1);
    style.area = area;
    return style;
}

}  // namespace

void fitText(Label& label, double smallest) {
    label.setStyle(fitted(label.text(), label.style(), label.style().area, smallest));
}

void fitText(TextField& field, double smallest) {
    TextStyle style = field.style();
    style.breakAnywhere = true;  // as in all fields of several lines
    field.setStyle(fitted(field.text(), style, field.size(), smallest));
}

void fitWidth(Label& label, double widest) {
    const double width = label.size().width;
    label.setScale(width > 0 ? std::min(1.0, widest / width) : 1);
}
