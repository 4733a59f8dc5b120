#include "engine/text/TextLayout.h"

#include <algorithm>
#include <utility>

#include "engine/text/Fonts.h"
#include "engine/text/LineBreaks.h"
#include "engine/text/Reading.h"

namespace engine {

using namespace lineBreaks;

namespace {

// Shares of the font size. `middle`: how far the middle of a letter is above the baseline.
constexpr double lineHeight = 1.15, middle = 0.29;
constexpr double tolerance = 0.01;  // a text must fit into an area of its own measured width
// Shares of the font size. `air`: the least room between letters. `airOutlined`: the same for letters with an outline.
// `space`: the width of a space.
constexpr double air = 0.03, airOutlined = 0.06, space = 0.33;
// Some short captions are spread with several spaces, as "매  력". All spaces after the first are narrow, so that the
// caption still reads as one word.
constexpr float furtherSpace = 0.3f;

bool isSmall(const TextStyle& style) { return style.outline == 0 && style.size + style.shrunk < reading::smallestSign; }

bool isRead(std::string_view text, const TextStyle& style) {
    using enum TextStyle::Face;
    if (style.face != ByLooks) return style.face == Reading;
    return isSmall(style) && reading::hasWords(text) && (fonts.hasReadingFont() || !reading::tellsAmount(text));
}

struct Setter {
    Setter(std::string_view text, const TextStyle& style)
        : style(style), family(fonts.family(style.font, isRead(text, style))) {}

    Fonts::Metrics operator()(char32_t character) const {
        const bool tab = character == '\t';
        Fonts::Metrics metrics = fonts.find(family, tab ? U' ' : character);
        if (tab || character == ' ') metrics.advance = float(space);
        metrics.advance *= float(tab ? 4 * style.size : style.size);
        return metrics;
    }

    const TextStyle& style;
    Fonts::Family family;
};

bool isBullet(char32_t character) { return character == U'·' || character == U'・' || character == U'•'; }

double spacingOf(const TextStyle& style) {
    return std::max(style.spacing / 100, style.outline > 0 ? airOutlined : air) * style.size;
}

}  // namespace

TextLayout::TextLayout(std::string text, const TextStyle& style) : string(std::move(text)), how(style) {
    const int sense = breakLines(how.area.width > 0 ? how.area.width + tolerance : 1e30);
    if (how.even) evenLines(sense);
    place();
}

// Breaks the text into lines, and returns how much sense they make by themselves: the sum of their LineEnd::sense.
int TextLayout::breakLines(double limit) {
    const Setter set(string, how);
    const float spacing = float(spacingOf(how));
    int sense = 0;

    letters.clear();
    rows.clear();
    letters.reserve(string.size());
    float x = 0;     // the pen
    float hang = 0;  // where further lines begin: in a list, behind the bullet
    char32_t before = 0;
    std::size_t lineStart = 0;

    const auto endRow = [&](std::size_t last, float width) {
        rows.push_back({std::uint32_t(lineStart), std::uint32_t(last), 0, 0, width});
        lineStart = last;
    };
    const auto endParagraph = [&] { endRow(letters.size(), std::max(x - spacing, 0.0f)); };
    // The right edge of the text before letter `last`, without the spaces at its end.
    const auto inkedBefore = [&](std::size_t last) {
        while (last > lineStart) {
            std::size_t byte = letters[--last].byte;
            const char32_t character = take(string, byte);
            if (!isSpace(character)) return letters[last].x + set(character).advance;
        }
        return 0.0f;
    };
    for (std::size_t at = 0; at < string.size();) {
        const std::uint32_t byte = std::uint32_t(at);
        const char32_t character = take(string, at);
        if (character == '\r') continue;
        if (character == '\n') {
            endParagraph();
            x = hang = 0;
            before = 0;
            continue;
        }
        const Fonts::Metrics metrics = set(character);
        if (metrics.glyph == 0) {
            letters.push_back({0, byte, x});  // takes no room, and begins no line
            continue;
        }
        while (x + metrics.advance > limit && !isSpace(character) && lineStart < letters.size()) {
            const std::size_t start = letters[lineStart].byte;
            const LineEnd end =
                how.breakAnywhere ? LineEnd{} : endOfLine(std::string_view(string).substr(start), byte - start);
            sense += end.sense;
            std::size_t next = letters.size();  // breaks inside the word, if there is no better place
            while (end.at > 0 && letters[next - 1].byte >= start + end.at) --next;
            endRow(next, inkedBefore(next));
            // What follows the break moves to the start of the new line.
            const float back = (next < letters.size() ? letters[next].x : x) - hang;
            for (std::size_t i = next; i < letters.size(); ++i) letters[i].x -= back;
            x -= back;
        }
        const bool inBullet = before == 0 ? isBullet(character) : x == hang && isBullet(before) && isSpace(character);
        letters.push_back({metrics.glyph, byte, x});
        x += (metrics.advance + spacing) * (character == ' ' && before == ' ' ? furtherSpace : 1);
        if (inBullet && x < limit / 2 && how.horizontal == TextStyle::Horizontal::Left) hang = x;
        before = character;
    }
    endParagraph();
    return sense;
}

// While the last line is short, moves a word from the longest line to the next one, as long as that adds no line and
// splits nothing that belongs together.
void TextLayout::evenLines(int sense) {
    constexpr double full = 0.67;  // of the longest line
    while (rows.size() > 1 && rows.back().width < full * longestLine()) {
        TextLayout former = *this;
        const int next = breakLines(longestLine() - tolerance);
        const bool isShorter = longestLine() < former.longestLine();
        if (!isShorter || rows.size() > former.rows.size() || next < sense) return void(*this = std::move(former));
        sense = next;
    }
}

double TextLayout::longestLine() const {
    return rows.empty() ? 0 : std::ranges::max_element(rows, {}, &Row::width)->width;
}

void TextLayout::place() {
    const double height = how.size * lineHeight, step = height + how.lineSpacing;
    const bool fixedHeight = how.area.height > 0, fixedWidth = how.area.width > 0 && (fixedHeight || !how.even);

    // In a fixed area, lines that would lie outside by more than half are left out: they would cover the neighbours.
    if (fixedHeight && step > 0) {
        const double fitting = std::max(1.0, (how.area.height + height / 2 + how.lineSpacing) / step);
        if (double(rows.size()) > fitting) rows.resize(std::size_t(fitting));
    }
    const double block = double(rows.size()) * step - how.lineSpacing;
    extent = {fixedWidth ? how.area.width : longestLine() + 2 * how.outline,
              fixedHeight ? how.area.height : block + 2 * how.outline};

    using enum TextStyle::Horizontal;
    const double left = fixedWidth ? 0 : how.outline;
    const double room = extent.width - 2 * left;
    double top = extent.height - (fixedHeight ? 0 : how.outline);
    if (fixedHeight && how.vertical != TextStyle::Vertical::Top)
        top -= (extent.height - block) / (how.vertical == TextStyle::Vertical::Center ? 2 : 1);
    for (Row& row : rows) {
        const double over = room - row.width;
        row.x = float(left + (how.horizontal == Left ? 0 : how.horizontal == Center ? over / 2 : over));
        row.baseline = float(top - height / 2 - middle * how.size);
        top -= step;
    }
}

std::string_view TextLayout::line(std::size_t number) const {
    const Row& row = rows.at(number);
    if (row.first == row.last) return {};
    std::size_t end = letters[row.last - 1].byte;
    take(string, end);
    return std::string_view(string).substr(letters[row.first].byte, end - letters[row.first].byte);
}

std::string TextLayout::broken() const {
    std::string text;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (i > 0) text += '\n';
        text += line(i);
        while (text.ends_with(' ')) text.pop_back();
    }
    return text;
}

Vec2 TextLayout::caret(std::size_t bytes) const {
    if (rows.empty()) return {};
    const Row* row = &rows.front();
    for (const Row& next : rows)
        if (next.first < letters.size() && letters[next.first].byte <= bytes) row = &next;
    if (bytes >= string.size()) row = &rows.back();
    const double foot = row->baseline + middle * how.size - how.size * lineHeight / 2;
    for (std::uint32_t i = row->first; i < row->last; ++i)
        if (letters[i].byte >= bytes) return {double(row->x) + letters[i].x, foot};
    if (row->first == row->last) return {row->x, foot};
    const Letter& last = letters[row->last - 1];
    std::size_t at = last.byte;
    return {double(row->x) + last.x + Setter(string, how)(take(string, at)).advance, foot};
}

void TextLayout::recolor(Color color, Color outlineColor) {
    how.color = color;
    how.outlineColor = outlineColor;
}

Color TextLayout::ink() const {
    const Color color = how.color;
    const double part = fonts.hasReadingFont() && isSmall(how) ? reading::darker(color.r, color.g, color.b) : 1;
    return {std::uint8_t(color.r * part), std::uint8_t(color.g * part), std::uint8_t(color.b * part), color.a};
}

std::size_t TextLayout::fitting(std::string_view text, const TextStyle& style, double width) {
    const Setter set(text, style);
    double x = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t start = at;
        const char32_t character = take(text, at);
        if (character == '\n') return start;
        const Fonts::Metrics metrics = set(character);
        if (metrics.glyph == 0) continue;
        x += metrics.advance;
        if (x > width + tolerance) return start;
        x += spacingOf(style);
    }
    return text.size();
}

}  // namespace engine
