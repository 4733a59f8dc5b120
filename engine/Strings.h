#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Whole numbers without decimals, others with up to 14 significant digits.
std::string numberText(double number);
// The number that a whole text spells; nothing for any other text.
std::optional<double> parseNumber(std::string_view text);

// One value for a text of the tables.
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

// Fills a text from the tables: %d, %02d, %s, %.2f, %% and their like take the values in order, each turned into the
// kind that is asked for. A place without a value stays empty, and a percent sign that begins no place is kept, so that
// a slip in a translation costs a word and not the game.
std::string formatText(std::string_view pattern, const FormatValue* values, std::size_t count);
template <class... Values>
std::string formatText(std::string_view pattern, const Values&... values) {
    const std::initializer_list<FormatValue> list{FormatValue(values)...};
    return formatText(pattern, list.begin(), list.size());
}

// Text by characters. A byte that belongs to no character counts as one by itself.
namespace utf8 {

constexpr char32_t invalid = 0xFFFD;

// Takes the first character off the text; `invalid` for a byte that begins none.
char32_t next(std::string_view& rest);
std::size_t length(std::string_view text);
// `count` characters, the first at place `from`, counted from 0.
std::string_view part(std::string_view text, std::size_t from, std::size_t count = std::string_view::npos);
void append(std::string& text, char32_t character);

}  // namespace utf8

}  // namespace engine
