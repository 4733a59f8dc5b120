#include "app/Chat/RichTextHelper.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "app/QVutil.h"
#include "engine/Strings.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace RichTextHelper {
namespace {

constexpr std::string_view opening = "<c=", closing = "</c>", comma = "，";
constexpr double roomBelow = 100;

TextStyle styled(double font_size, Color color = {}) {
    return {.font = std::string(DEFAULT_FONT), .size = font_size, .color = color};
}

// Removes "<c=r，g，b>" from the beginning of the text, and returns the colour.
std::optional<Color> takeColor(std::string_view& text) {
    std::string_view rest = text.substr(opening.size());
    std::uint8_t parts[3];
    for (std::uint8_t& part : parts) {
        int value = 0;
        const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), value);
        if (error != std::errc() || value < 0) return std::nullopt;
        part = static_cast<std::uint8_t>(std::min(value, 255));
        rest.remove_prefix(static_cast<std::size_t>(end - rest.data()));
        const std::string_view after = &part == &parts[2] ? ">" : comma;
        if (!rest.starts_with(after)) return std::nullopt;
        rest.remove_prefix(after.size());
    }
    text = rest;
    return Color{parts[0], parts[1], parts[2]};
}

// The lines of a text, without the empty ones.
std::vector<std::string_view> linesOf(std::string_view text) {
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        if (!line.empty()) lines.push_back(line);
        text.remove_prefix(std::min(line.size() + 1, text.size()));
    }
    return lines;
}

// Returns a spacer that ends a line. It is as wide as the screen, so that nothing fits beside it.
Element lineSpacer(int tag) {
    auto node = make<Node>();
    node->setSize({Loop::current()->screenSize().width, 1});
    return {tag + 10000, {}, node};
}

}  // namespace

std::vector<Piece> getFormatTexts(std::string_view input) {
    std::vector<Piece> pieces;
    const auto add = [&](std::string_view txt, Color color = {255, 255, 255}) {
        if (!txt.empty()) pieces.push_back({std::string(txt), color});
    };
    for (std::size_t from = 0;;) {
        const std::size_t tag = input.find(opening, from);
        if (tag == input.npos) break;
        std::string_view colored = input.substr(tag);
        const auto color = takeColor(colored);
        const std::size_t end = colored.find(closing);
        if (!color || end == colored.npos) {
            from = tag + opening.size();
            continue;
        }
        add(input.substr(0, tag));
        add(colored.substr(0, end), *color);
        input = colored.substr(end + closing.size());
        from = 0;
    }
    add("\n");
    add(input);
    return pieces;
}

Tall createRichTextEnums(std::string_view input, double font_size, double width_size) {
    Tall made{{}, roomBelow};
    std::string plain;
    int tag = 1;
    for (const std::string_view line : linesOf(input)) {
        for (const Piece& piece : getFormatTexts(line)) {
            made.elements.push_back({++tag, {piece.txt, styled(font_size, piece.color)}, nullptr});
            if (piece.txt != "\n") plain += piece.txt;
        }
        plain += '\n';
        made.elements.push_back(lineSpacer(tag));
    }
    if (width_size > 0 && !plain.empty()) {
        TextStyle style = styled(font_size);
        style.area.width = width_size;
        made.height += TextLayout(plain, style).size().height;
    }
    return made;
}

Block createRichTextElementCustomNodes(std::string_view input, double font_size) {
    Block made;
    std::string plain;
    int tag = 1;
    for (const std::string_view line : linesOf(input)) {
        for (const Piece& piece : getFormatTexts(line)) {
            plain += piece.txt;
            made.elements.push_back({++tag, {}, make<Label>(piece.txt, styled(font_size, piece.color))});
        }
        made.elements.push_back(lineSpacer(tag));
    }
    made.size = TextLayout(plain, styled(font_size)).size();
    return made;
}

Block createRichTextElementCustomTalk(std::string_view input, double font_size, double countW) {
    const TextStyle style = styled(font_size);
    const double lineHeight = TextLayout("가", style).size().height;
    Block made{{}, {countW, lineHeight}};
    double used = 0;
    const auto nextLine = [&] {
        made.size.height += lineHeight;
        used = 0;
    };
    for (const Piece& piece : getFormatTexts(input)) {
        if (piece.txt == "\n") continue;
        for (std::string_view rest = piece.txt; !rest.empty();) {
            if (rest.front() == '\n') {
                rest.remove_prefix(1);
                nextLine();
                continue;
            }
            std::size_t bytes = TextLayout::fitting(rest, style, countW - used);
            if (bytes == 0 && used > 0) {
                nextLine();
                continue;
            }
            // Each line takes at least one character, however narrow the line is.
            if (bytes == 0) bytes = utf8::part(rest, 0, 1).size();
            auto label = make<Label>(std::string(rest.substr(0, bytes)), styled(font_size, piece.color));
            used += label->size().width;
            made.elements.push_back({static_cast<int>(made.elements.size()) + 1, {}, label});
            rest.remove_prefix(bytes);
        }
    }
    return made;
}

}  // namespace RichTextHelper
