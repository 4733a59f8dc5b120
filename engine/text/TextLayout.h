#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

struct TextStyle {
    enum class Horizontal { Left, Center, Right };
    enum class Vertical { Top, Center, Bottom };
    // There is one typeface for texts that are read, and one for signs: titles, buttons, amounts. `ByLooks` takes small
    // words without an outline for texts that are read (see Reading.h).
    enum class Face { ByLooks, Reading, Sign };

    std::string font{};  // a file name; unknown names and "" mean the default font
    Face face = Face::ByLooks;
    double size = 20;
    double shrunk = 0;  // by how much `size` was reduced to fit; the face is still that of the full size
    Color color{};
    Color outlineColor{0, 0, 0, 255};
    double outline = 0;  // width around each letter; 0 = none
    double spacing = 0;  // added after each letter, in hundredths of the size
    double lineSpacing = 0;
    Horizontal horizontal = Horizontal::Left;
    Vertical vertical = Vertical::Top;
    // The room for the text. Empty: the size follows the text. With a width only, lines wrap and the height follows.
    // With both, the area is fixed.
    Size area{};
    // If false, lines break at spaces and between Han and Kana; inside a word only if it fills a line.
    bool breakAnywhere = false;
    // Makes the lines about equally long, as in a speech bubble, so that no word stands alone in the last one. This
    // adds no lines. Unless the height is fixed, the text's width is that of its longest line.
    bool even = false;

    void shrinkTo(double smaller) { shrunk += size - smaller, size = smaller; }
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text broken into lines. Its size is known at once, without any window. Its coordinates begin at the lower left.
class TextLayout {
public:
    TextLayout() = default;
    TextLayout(std::string text, const TextStyle& style);

    const std::string& text() const { return string; }
    const TextStyle& style() const { return how; }
    Size size() const { return extent; }  // spacing, outline and leading blanks included
    std::size_t lines() const { return rows.size(); }
    std::string_view line(std::size_t number) const;
    std::string broken() const;  // the text with a line feed wherever a line ends
    // The caret's position after the first `bytes` of the text, at the foot of the line.
    Vec2 caret(std::size_t bytes) const;
    // Changes the colours, which needs no new layout.
    void recolor(Color color, Color outlineColor);
    // Makes a line bold, for headings within a text.
    void embolden(std::size_t line) { rows.at(line).bold = true; }
    // The colour to draw with. Small Korean letters without an outline are thin and would look paler than they are, so
    // they are drawn darker.
    Color ink() const;

    // How many bytes of `text` fit into `width`, breaking between any two characters. Not beyond a line feed.
    static std::size_t fitting(std::string_view text, const TextStyle& style, double width);

private:
    friend class Renderer;
    int breakLines(double limit);
    void evenLines(int sense);
    double longestLine() const;
    void place();

    struct Letter {
        std::uint32_t glyph;  // which glyph of which font
        std::uint32_t byte;   // where it stands in the text
        float x;
    };
    struct Row {
        std::uint32_t first, last;  // letters; `last` is the one after the row
        float x, baseline, width;
        bool bold = false;
    };

    std::string string;
    TextStyle how;
    Size extent;
    std::vector<Letter> letters;
    std::vector<Row> rows;
    mutable Affine lastWorld{0, 0, 0, 0, 0, 0};  // where it was last drawn; at rest it is drawn on whole pixels
};

}  // namespace engine
