#pragma once

#include "engine/ui/Text.h"

namespace engine {

// Pieces of text and nodes in one flow. Text breaks as a label's does; a node that does not fit starts a new
// line, so an empty one of full width and height 1 forces a break.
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

    // Nothing: the size follows the content, in one line. A width only: lines wrap and the height follows. Both: a
    // fixed block, filled from its top.
    void setArea(Size area) { room = area; }
    // Sets the lines now.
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
