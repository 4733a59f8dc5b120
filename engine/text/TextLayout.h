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
    // There is one type for what is read, and one for signs: titles, buttons, amounts. Small words without an outline
    // are read, unless the style says otherwise (see Reading.h).
    enum class Face { ByLooks, Reading, Sign };

    std::string font{};  // a file name; unknown names and "" mean the default font
    Face face = Face::ByLooks;
    double size = 20;
    double shrunk = 0;  // how much smaller it was made to fit: it keeps the face of its full size
    Color color{};
    Color outlineColor{0, 0, 0, 255};
    double outline = 0;  // width around each letter; 0 = none
    double spacing = 0;  // added after each letter, in hundredths of the size
    double lineSpacing = 0;
    Horizontal horizontal = Horizontal::Left;
    Vertical vertical = Vertical::Top;
    // Free: follows the text. With a width only, lines wrap and the height follows. With both, a fixed area.
    Size area{};
    bool breakAnywhere = false;  // else at spaces and between Han and Kana; inside a word only if it fills a line
    // As in a speech bubble: no word stands alone in the last line, though there are no more lines. Unless the height
    // is fixed, the text is as wide as they are.
    bool even = false;

    void shrinkTo(double smaller) { shrunk += size - smaller, size = smaller; }
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text set in lines: its size is known at once, without any window. Its own space has the origin at the lower left.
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
    // Where the caret stands behind the first `bytes` of the text: the foot of the line.
    Vec2 caret(std::size_t bytes) const;
    // Colours need no new layout.
    void recolor(Color color, Color outlineColor);
    // For headings within a text.
    void embolden(std::size_t line) { rows.at(line).bold = true; }
    // What it is drawn in: small Korean letters without an outline are thin, and would look paler than they are.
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
        std::uint32_t first, last;  // letters
        float x, baseline, width;
        bool bold = false;
    };

    std::string string;
    TextStyle how;
    Size extent;
    std::vector<Letter> letters;
    std::vector<Row> rows;
    mutable Affine lastWorld{0, 0, 0, 0, 0, 0};  // a text that rests is drawn on whole pixels
};

}  // namespace engine
