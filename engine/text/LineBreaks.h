#pragma once

#include <string>
#include <string_view>

// Finds where a line of text may end: after a space, and between Han and Kana characters unless a punctuation mark
// belongs to its neighbour. A Japanese line ends at the end of a phrase, if it contains one.
namespace engine::lineBreaks {

// Reads the character at `at` of a UTF-8 text, and moves `at` behind it. A broken byte counts as a character, so that
// nothing is lost.
char32_t take(std::string_view text, std::size_t& at);
bool isSpace(char32_t character);

// Sets the words that a line break should not split, separated by spaces or line feeds: Chinese and Japanese texts
// don't show where a word ends. A known word is split only if the line has no other good place to end.
void keepWhole(std::string words);

struct LineEnd {
    std::size_t at = 0;  // 0 when the first word is longer than the line
    enum { InsideWord, BetweenLetters, BehindWord, BehindPhrase, BehindClause, BehindSentence } sense = InsideWord;
};
// Finds the best end for a line that has room for the first `fitting` bytes of the text.
LineEnd endOfLine(std::string_view text, std::size_t fitting);

}  // namespace engine::lineBreaks
