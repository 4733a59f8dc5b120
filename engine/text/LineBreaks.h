#pragma once

#include <string_view>

// Where a line may end: behind a space, and between Han and Kana characters unless a sign belongs to its neighbour.
namespace engine::lineBreaks {

// Takes one character off a UTF-8 text. A broken byte stands for itself, so that nothing is lost.
char32_t take(std::string_view text, std::size_t& at);
bool isSpace(char32_t character);
bool mayBreak(char32_t before, char32_t after);
// Whether the end of a paragraph begins here that is too short for a line of its own: a last word of one syllable, or
// the last Han or Kana character, with the signs that close it.
bool isLoneEnd(std::string_view text, std::size_t at);

// Where a line that has room for the first `fitting` bytes of the text ends. 0 when its first word is longer.
std::size_t endOfLine(std::string_view text, std::size_t fitting);

}  // namespace engine::lineBreaks
