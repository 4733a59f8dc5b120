#include <charconv>

#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/texts/ToolkitTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/RichText.h"

using namespace engine;

namespace {

std::vector<ColorTextRun> splitAtDelimiters(std::string_view text, const ColorTextStyle& style) {
    std::vector<ColorTextRun> runs;
    std::size_t color = 0;
    for (bool first = true;; first = false) {
        const std::size_t end = text.find_first_of(style.delimiters);
        const bool last = end == text.npos;
        const std::string_view piece = text.substr(0, end);
        // Between two delimiters in a row there is an empty piece, but not before a delimiter that begins the text or
        // after one that ends it.
        if (!piece.empty() || (!first && !last)) runs.push_back({std::string(piece), style.colors.at(color)});
        if (last) return runs;
        color = std::min(style.delimiters.find(text[end]), style.colors.size() - 1);
        text.remove_prefix(end + 1);
    }
}

}  // namespace

Ref<RichText> QVutilModule::getColorTxt(std::string_view text, const ColorTextStyle& style) const {
    const auto runs = style.split ? style.split(text) : splitAtDelimiters(text, style);
    if (runs.empty()) return nullptr;
    auto lines = make<RichText>();
    lines->setArea({style.width, 0});
    for (const ColorTextRun& run : runs) {
        lines->add(0, {run.s, {.font = style.font, .size = style.fontSize * run.scaleSz, .color = run.color}});
        if (!run.newLine) continue;
        auto lineBreak = make<Node>();
        lineBreak->setSize({style.width > 0 ? style.width : screen.width, 1});
        lines->add(0, lineBreak);
    }
    lines->lay();
    return lines;
}

std::string QVutilModule::getNumString(std::int64_t number, std::string_view separator) const {
    std::string text = std::to_string(number);
    const std::size_t start = number < 0 ? 1 : 0;
    for (std::size_t at = text.size(); at > start + 3;) text.insert(at -= 3, separator);
    return text;
}

std::string QVutilModule::printHex(std::string_view bytes) const {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string text;
    for (const unsigned char byte : bytes) {
        text += digits[byte / 16];
        text += digits[byte % 16];
    }
    return text;
}

std::string QVutilModule::HexToString(std::string_view digits) const {
    std::string bytes;
    for (; digits.size() >= 2; digits.remove_prefix(2)) {
        unsigned char byte = 0;
        std::from_chars(digits.data(), digits.data() + 2, byte, 16);
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

bool QVutilModule::isJapan() { return QV_COUNTRY == Country::Japan; }
