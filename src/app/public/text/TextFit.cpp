#include "app/public/text/TextFit.h"

#include <algorithm>

#include "engine/ui/Text.h"

using namespace engine;

void fitText(Label& label, double smallest) {
    TextStyle style = label.style();
    style.shrinkTo(style.size + style.shrunk);  // its original size, in case it has shrunk for another text
    const Size area = style.area;
    style.area.height = 0;  // as high as its lines
    while (style.size > smallest && TextLayout(label.text(), style).size().height > area.height)
        style.shrinkTo(style.size - 1);
    style.area = area;
    label.setStyle(style);
}

void fitWidth(Label& label, double widest) {
    const double width = label.size().width;
    label.setScale(width > 0 ? std::min(1.0, widest / width) : 1);
}
