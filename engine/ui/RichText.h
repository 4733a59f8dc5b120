#pragma once

#include "engine/ui/Text.h"

namespace engine {

// Pieces of text and nodes that are broken into lines together. Text breaks as in a label. A node that doesn't fit
// starts a new line, so an empty node of full width and height 1 forces a line break.
class RichText : public Widget {
public:
    RichText() { setAnchor({0.5, 0.5}); }

    struct Piece {
        std::string text;
        TextStyle style;
        double opacity = 255;
    };
    void add(int tag, Piece piece);
    void add(int tag, const Ref<Node>& node);
    std::size_t count() const { return elements.size(); }

    // With an empty area, the content stays in one line, and the widget takes the content's size. With only a width,
    // lines wrap and the height follows. With both, the area is a fixed block, filled from its top.
    void setArea(Size area) { room = area; }
    // Lays out the content. What was added doesn't show before this call.
    void lay();

private:
    struct Element {
        int tag;
        Piece piece;
        Ref<Node> node;
    };
    std::vector<Element> elements;
    Size room;
};

}  // namespace engine
