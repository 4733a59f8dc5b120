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
// Splits a text into pieces, each with its colour. A line feed comes before what follows the last tag. An incomplete
// tag is plain text.
std::vector<Piece> getFormatTexts(std::string_view input);

// What a RichText is made of: a piece of text, or a node.
struct Element {
    int tag;
    engine::RichText::Piece text;
    engine::Ref<engine::Node> node;

    void addTo(engine::RichText& lines) const { node ? lines.add(tag, node) : lines.add(tag, text); }
};

// A text for a RichText: its elements, and its height in lines of a given width, with a little room below.
struct Tall {
    std::vector<Element> elements;
    double height;
};
Tall createRichTextEnums(std::string_view input, double font_size, double width_size = 0);

// A text as labels, and its size as one block.
struct Block {
    std::vector<Element> elements;
    engine::Size size;
};
Block createRichTextElementCustomNodes(std::string_view input, double font_size);
// For speech bubbles: breaks the text into labels that fill lines of the width `countW`.
Block createRichTextElementCustomTalk(std::string_view input, double font_size = 20, double countW = 300);

}  // namespace RichTextHelper
