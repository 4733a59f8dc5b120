#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Writes a number as text: whole numbers without decimals, others with up to 14 significant digits.
std::string numberText(double number);
// Returns the number that the text consists of, or nothing if the text contains anything else.
std::optional<double> parseNumber(std::string_view text);

// A value for a placeholder in a text from the tables.
class FormatValue {
public:
    template <std::integral Number>
    FormatValue(Number number) : value(static_cast<std::int64_t>(number)) {}
    FormatValue(double number) : value(number) {}
    FormatValue(std::string_view text) : value(text) {}
    FormatValue(const std::string& text) : value(std::string_view(text)) {}
    FormatValue(const char* text) : value(std::string_view(text)) {}

    double number() const;
    std::int64_t integer() const;
    std::string text() const;

private:
    std::variant<std::int64_t, double, std::string_view> value;
};

// Formats a text from the tables: the values go into %d, %02d, %s, %.2f and the like in order, each converted to the
// type asked for; %% is a percent sign. A placeholder without a value becomes empty and a stray % is kept, so that a
// slip in a translation costs a word, not the game.
std::string formatText(std::string_view pattern, const FormatValue* values, std::size_t count);
template <class... Values>
std::string formatText(std::string_view pattern, const Values&... values) {
    const std::initializer_list<FormatValue> list{FormatValue(values)...};
    return formatText(pattern, list.begin(), list.size());
}

// Handles UTF-8 text by characters. A byte that belongs to no character counts as one by itself.
namespace utf8 {

constexpr char32_t invalid = 0xFFFD;

// Removes the first character from `rest` and returns it; `invalid` for a byte that begins no character.
char32_t next(std::string_view& rest);
std::size_t length(std::string_view text);
// Returns `count` characters of the text, beginning with character number `from`. The first character is number 0.
std::string_view part(std::string_view text, std::size_t from, std::size_t count = std::string_view::npos);
void append(std::string& text, char32_t character);
bool isHangul(std::string_view text);  // letters and syllables, and nothing else

}  // namespace utf8

}  // namespace engine
