#include "engine/Strings.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>
#include <locale>

#include "engine/Log.h"

namespace engine {

namespace {

// Writes a number with a decimal point. The C formatting functions would write a comma on many players' devices.
std::string written(double number, std::chars_format format, int precision) {
    std::array<char, 512> buffer;  // the largest double has 309 digits before the point
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), number, format, precision);
    return {buffer.data(), end.ptr};
}

std::int64_t wholePart(double number) {
    constexpr double limit = 9223372036854775807.0;  // rounds up to 2^63, the first number that does not fit
    if (std::isnan(number)) return 0;
    if (number >= limit) return std::numeric_limits<std::int64_t>::max();
    if (number < -limit) return std::numeric_limits<std::int64_t>::min();
    return static_cast<std::int64_t>(number);
}

// A placeholder in a pattern: "%", flags, width, precision, kind.
struct Place {
    bool zeros = false, left = false;
    std::size_t width = 0;
    int precision = -1;
    char kind = 0;
    std::size_t length = 0;  // of the placeholder's text; 0 if the percent sign begins none
};

Place readPlace(std::string_view text) {
    Place place;
    std::size_t at = 1;
    const auto upTo99 = [&] {
        int number = 0;
        for (int digits = 0; digits < 2 && at < text.size() && text[at] >= '0' && text[at] <= '9'; ++digits)
            number = number * 10 + (text[at++] - '0');
        return number;
    };
    for (; at < text.size() && (text[at] == '0' || text[at] == '-'); ++at)
        (text[at] == '0' ? place.zeros : place.left) = true;
    place.width = static_cast<std::size_t>(upTo99());
    if (at < text.size() && text[at] == '.') {
        ++at;
        place.precision = upTo99();
    }
    if (at < text.size() && std::string_view("disfg%").find(text[at]) != std::string_view::npos) {
        place.kind = text[at];
        place.length = at + 1;
    } else if (at < text.size() && std::isalpha(text[at], std::locale::classic())) {
        log("error in a format: there is no conversion {}", text.substr(0, at + 1));
    }
    return place;
}

std::string fill(const Place& place, const FormatValue& value) {
    std::string text;
    switch (place.kind) {
        case 's':
            text = value.text();
            if (place.precision >= 0) text = utf8::part(text, 0, static_cast<std::size_t>(place.precision));
            break;
        case 'f':
            text = written(value.number(), std::chars_format::fixed, place.precision < 0 ? 6 : place.precision);
            break;
        case 'g':
            text = written(value.number(), std::chars_format::general, place.precision < 0 ? 6 : place.precision);
            break;
        default:
            text = std::to_string(value.integer());
    }
    const std::size_t length = utf8::length(text);
    if (length >= place.width) return text;
    const std::size_t missing = place.width - length;
    if (place.left) return text + std::string(missing, ' ');
    if (!place.zeros || place.kind == 's') return std::string(missing, ' ') + text;
    return text.insert(text.front() == '-' ? 1 : 0, missing, '0');
}

}  // namespace

std::string numberText(double number) {
    constexpr double exactlyWhole = 9007199254740992;  // beyond 2^53 not every whole number is a double
    if (number == std::trunc(number) && std::abs(number) <= exactlyWhole) return std::to_string(wholePart(number));
    return written(number, std::chars_format::general, 14);
}

std::optional<double> parseNumber(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
    return number;
}

double FormatValue::number() const {
    if (const auto* text = std::get_if<std::string_view>(&value)) return parseNumber(*text).value_or(0);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return static_cast<double>(*whole);
    return std::get<double>(value);
}

std::int64_t FormatValue::integer() const {
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    return wholePart(number());
}

std::string FormatValue::text() const {
    if (const auto* text = std::get_if<std::string_view>(&value)) return std::string(*text);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return std::to_string(*whole);
    return numberText(std::get<double>(value));
}

std::string formatText(std::string_view pattern, const FormatValue* values, std::size_t count) {
    std::string text;
    for (std::size_t next = 0; !pattern.empty();) {
        const std::size_t percent = std::min(pattern.find('%'), pattern.size());
        text += pattern.substr(0, percent);
        pattern.remove_prefix(percent);
        if (pattern.empty()) break;
        const Place place = readPlace(pattern);
        if (place.length == 0 || place.kind == '%')
            text += '%';
        else if (next < count)
            text += fill(place, values[next++]);
        pattern.remove_prefix(std::max<std::size_t>(place.length, 1));
    }
    return text;
}

namespace utf8 {

char32_t next(std::string_view& rest) {
    const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(rest[at]); };
    if (rest.empty()) return invalid;
    const unsigned char first = byte(0);
    const std::size_t size = first < 0x80                    ? 1
                             : first >= 0xC2 && first < 0xE0 ? 2
                             : first >= 0xE0 && first < 0xF0 ? 3
                             : first >= 0xF0 && first < 0xF5 ? 4
                                                             : 0;
    char32_t character = size == 1 ? first : size == 0 ? invalid : first & (0xFFu >> (size + 1));
    bool whole = size > 0 && size <= rest.size();
    for (std::size_t at = 1; whole && at < size; ++at) {
        whole = (byte(at) & 0xC0) == 0x80;
        character = character << 6 | (byte(at) & 0x3F);
    }
    // These characters are invalid: encoded in more bytes than needed, half of a surrogate pair, or beyond the last
    // code point.
    if (whole && ((size == 3 && character < 0x800) || (size == 4 && (character < 0x10000 || character > 0x10FFFF)) ||
                  (character >= 0xD800 && character < 0xE000)))
        whole = false;
    rest.remove_prefix(whole ? size : 1);
    return whole ? character : invalid;
}

std::size_t length(std::string_view text) {
    std::size_t count = 0;
    for (; !text.empty(); ++count) next(text);
    return count;
}

std::string_view part(std::string_view text, std::size_t from, std::size_t count) {
    for (; from > 0 && !text.empty(); --from) next(text);
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) next(rest);
    return text.substr(0, text.size() - rest.size());
}

void append(std::string& text, char32_t character) {
    if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = invalid;
    const auto add = [&](char32_t bits) { text += static_cast<char>(bits); };
    const auto addSix = [&](int shift) { add(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x80) return add(character);
    if (character < 0x800) {
        add(0xC0 | character >> 6);
    } else if (character < 0x10000) {
        add(0xE0 | character >> 12);
        addSix(6);
    } else {
        add(0xF0 | character >> 18);
        addSix(12);
        addSix(6);
    }
    addSix(0);
}

bool isHangul(std::string_view text) {
    constexpr std::pair<char32_t, char32_t> blocks[] = {{0x1100, 0x11FF}, {0x3130, 0x318F}, {0xAC00, 0xD7FF}};
    if (text.empty()) return false;
    while (!text.empty()) {
        const char32_t letter = utf8::next(text);
        if (std::ranges::none_of(blocks, [=](auto block) { return letter >= block.first && letter <= block.second; }))
            return false;
    }
    return true;
}

}  // namespace utf8

}  // namespace engine
