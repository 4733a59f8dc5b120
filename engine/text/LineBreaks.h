#pragma once

#include <string>
#include <string_view>

// Where a line may end: behind a space, and between Han and Kana characters unless a sign belongs to its neighbour;
// in Japanese, where a phrase ends, if the line has one.
namespace engine::lineBreaks {

// Takes one character off a UTF-8 text. A broken byte stands for itself, so that nothing is lost.
char32_t take(std::string_view text, std::size_t& at);
bool isSpace(char32_t character);

// Chinese and Japanese have no blanks between words. These, separated by blanks, are broken only where none of them
// ends in time.
void keepWhole(std::string words);

struct LineEnd {
    std::size_t at = 0;  // 0 when the first word is longer than the line
    enum { InsideWord, BetweenLetters, BehindWord, BehindPhrase, BehindClause, BehindSentence } sense = InsideWord;
};
// Where a line that has room for the first `fitting` bytes of the text ends.
LineEnd endOfLine(std::string_view text, std::size_t fitting);

}  // namespace engine::lineBreaks
