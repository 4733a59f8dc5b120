#pragma once

#include <string_view>

// Where a line may end: behind a space, and between Han and Kana characters unless a sign belongs to its neighbour;
// in Japanese, where a phrase ends, if the line has one.
namespace engine::lineBreaks {

// Takes one character off a UTF-8 text. A broken byte stands for itself, so that nothing is lost.
char32_t take(std::string_view text, std::size_t& at);
bool isSpace(char32_t character);
bool mayBreak(char32_t before, char32_t after);
// In Japanese, which has no blanks, a line had better end where a phrase does: whether one ends behind `last`. Its last
// letters are mostly Hiragana, and a new one seldom begins so.
bool isKana(char32_t character);
bool endsPhrase(char32_t before, char32_t last, std::string_view rest);
// A phrase that fills only the beginning of a line is no reason to break it there.
constexpr bool isWorth(std::size_t phrase, std::size_t word) { return phrase > word / 3; }
// Whether the end of a paragraph begins here that is too short for a line of its own: a last word of one syllable, or
// the last Han or Kana character, with the signs that close it.
bool isLoneEnd(std::string_view text, std::size_t at);

// Where a line that has room for the first `fitting` bytes of the text ends. 0 when its first word is longer.
std::size_t endOfLine(std::string_view text, std::size_t fitting);

}  // namespace engine::lineBreaks
