#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/RichText.h"

// Texts in which "<c=255，0，0>" and "</c>" (with full-width commas) colour what stands between them.
namespace RichTextHelper {

struct Piece {
    std::string txt;
    engine::Color color{255, 255, 255};
    friend bool operator==(const Piece&, const Piece&) = default;
};
// In the order of the text, with a line feed before what follows the last tag. A tag that is not whole is plain text.
std::vector<Piece> getFormatTexts(std::string_view input);

// What a RichText is made of: a piece of text, or a node.
struct Element {
    int tag;
    engine::RichText::Piece text;
    engine::Ref<engine::Node> node;

    void addTo(engine::RichText& lines) const { node ? lines.add(tag, node) : lines.add(tag, text); }
};

// With the height of the text in lines of this width, and a little room below.
struct Tall {
    std::vector<Element> elements;
    double height;
};
Tall createRichTextEnums(std::string_view input, double font_size, double width_size = 0);

// Labels, with the size of the text as one block.
struct Block {
    std::vector<Element> elements;
    engine::Size size;
};
Block createRichTextElementCustomNodes(std::string_view input, double font_size);
// Labels that fill lines of the width `countW`: for speech bubbles.
Block createRichTextElementCustomTalk(std::string_view input, double font_size = 20, double countW = 300);

}  // namespace RichTextHelper
