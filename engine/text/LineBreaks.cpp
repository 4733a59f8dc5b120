#include "engine/text/LineBreaks.h"

#include <algorithm>
#include <cstdint>
#include <unordered_set>
#include <utility>

namespace engine::lineBreaks {
namespace {

bool isHanOrKana(char32_t c) {
    return (c >= 0x2E80 && c <= 0x312F) || (c >= 0x31A0 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) ||
           (c >= 0xFF00 && c <= 0xFFEF) || (c >= 0x20000 && c <= 0x3FFFF);
}

// Whether the sign must not begin a line.
bool closes(char32_t c) {
    return std::u32string_view(
               U",.!?:;)]}%…’”、。〉》」』】〕！）％，．：；？］｝"
               U"～〜・々ゝゞーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ")
               .find(c) != std::u32string_view::npos;
}
// Whether the sign must not end a line.
bool opens(char32_t c) { return std::u32string_view(U"([{‘“〈《「『【〔（［｛").find(c) != std::u32string_view::npos; }

bool isDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool isKatakana(char32_t c) { return (c >= 0x30A1 && c <= 0x30FA) || c == U'ー'; }

bool mayBreak(char32_t before, char32_t after) {
    if (isSpace(after)) return false;
    if (isSpace(before)) return true;
    if (isDigit(before)) return false;                       // a number stays with its unit
    if (isKatakana(before) && isDigit(after)) return false;  // レベル15
    return (isHanOrKana(before) || isHanOrKana(after)) && !closes(after) && !opens(before);
}

// ---- Japanese, which has no spaces: a line should end where a phrase does ----

bool isHiragana(char32_t c) { return c >= 0x3041 && c <= 0x309F; }
bool isKana(char32_t c) { return isHiragana(c) || isKatakana(c); }
bool isHan(char32_t c) { return c == U'々' || (c >= 0x3400 && c <= 0x9FFF); }

// Whether the character can be a particle or the end of a verb.
bool isEnding(char32_t c) {
    return std::u32string_view(U"はがにでとものへやかてうくぐすつぬぶむるた").find(c) != std::u32string_view::npos;
}

// Whether a phrase ends after `last`. Phrases mostly end in Hiragana, and seldom begin with it.
bool endsPhrase(char32_t before, char32_t last, std::string_view rest) {
    std::size_t at = 0;
    const char32_t next = take(rest, at), second = take(rest, at);
    const bool isLetter = isKana(last) || isHan(last);
    const bool isNamed = last == U'」' && isHiragana(next);  // 「皆無」は
    if (isSpace(last) || (!isLetter && !isNamed && closes(last)) || opens(next) || last == U'を') return true;
    const bool isPolite = (next == U'お' || next == U'ご') && isHan(second);  // お客
    if (!isHiragana(last) || last == U'お' || last == U'ご') return false;
    if (isHiragana(next)) return isPolite;
    // A single Hiragana between two Han characters is inside a word (食べ物), unless it is a particle (店の味) or
    // ends a verb (来た客).
    return isEnding(last) || !isHan(before) || !isHan(next);
}

// Whether the rest of the paragraph from here on is too short for a line of its own: a last word of one syllable, or
// the last Han or Kana character, with the signs that close it.
bool isLoneEnd(std::string_view text, std::size_t at) {
    constexpr int most = 16;  // closing signs; if there are more, they may have their own line
    if (take(text, at) < 0x2E80) return false;
    for (int signs = 0; at < text.size(); ++signs) {
        if (signs == most) return false;
        const char32_t next = take(text, at);
        if (next == '\n') break;
        if (!closes(next) && !isSpace(next) && next != '~' && next != '\r') return false;
    }
    return true;
}

// The width of a line, in half-width characters.
int columnsOf(std::string_view line) {
    int columns = 0;
    for (std::size_t at = 0; at < line.size();) columns += take(line, at) < 0x1100 ? 1 : 2;
    return columns;
}

// Returns where the last clause begins that fits into the next line together with all that follows it: a clause is
// easier to read in one line. 0 if there is none, or if little would be left on this line.
LineEnd lastClause(std::string_view text, std::size_t end, std::size_t fitting) {
    const int room = columnsOf(text.substr(0, fitting));
    const std::string_view near = text.substr(0, end + 3 * fitting), paragraph = near.substr(0, near.find('\n'));
    end = std::min(end, paragraph.size());
    std::size_t clause = 0;
    bool isSentence = false;
    for (std::size_t at = 0; at < end;) {
        const char32_t sign = take(text, at);
        const bool endsSentence = std::u32string_view(U"。！？.!?").find(sign) != std::u32string_view::npos;
        if (!endsSentence && (isSentence || std::u32string_view(U"，、,").find(sign) == std::u32string_view::npos))
            continue;
        std::size_t begin = at, next = at;
        for (; next < text.size() && isSpace(take(text, next)); begin = next) {
        }
        if (sign < 0x80 && begin == at) continue;  // no space after it, as in "1,000"
        next = begin;
        if (begin > end / 3 && begin <= end && !closes(take(text, next)) &&
            columnsOf(paragraph.substr(begin)) <= room) {
            clause = begin;
            isSentence = endsSentence;
        }
    }
    return {clause, isSentence ? LineEnd::BehindSentence : LineEnd::BehindClause};
}

// ---- words that are known ----

struct {
    std::string text;
    std::unordered_set<std::string_view> words;
    std::size_t longest = 0;
} whole;

// The length of the longest known word that the text begins with; 0 if there is none.
std::size_t lengthOfWord(std::string_view text) {
    constexpr std::size_t character = 3;  // bytes that each Han and Kana character takes
    for (std::size_t length = std::min(whole.longest, text.size() / character * character); length > 0;
         length -= character) {
        if (whole.words.contains(text.substr(0, length))) return length;
    }
    return 0;
}

}  // namespace

char32_t take(std::string_view text, std::size_t& at) {
    const auto byte = [&](std::size_t i) { return i < text.size() ? std::uint8_t(text[i]) : 0u; };
    const unsigned first = byte(at);
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    char32_t character = more == 0 ? first : first & (0x3F >> more);
    for (int i = 1; i <= more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80) return ++at, first;
        character = character << 6 | (byte(at + i) & 0x3F);
    }
    at += 1 + more;
    return character;
}

bool isSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

void keepWhole(std::string words) {
    whole = {std::move(words), {}, 0};
    const std::string_view all = whole.text;
    for (std::size_t from = 0; from < all.size();) {
        const std::size_t end = std::min(all.find_first_of(" \n", from), all.size());
        if (end > from) whole.words.insert(all.substr(from, end - from));
        whole.longest = std::max(whole.longest, end - from);
        from = end + 1;
    }
}

LineEnd endOfLine(std::string_view text, std::size_t fitting) {
    // The last places so far where the line could end: between two characters, two words, two phrases.
    std::size_t character = 0, word = 0, phrase = 0;
    bool isJapanese = false;
    bool isPhraseWhole = false;  // false if a known word ends at `phrase`, but perhaps no phrase (不在着信が)
    char32_t secondLast = 0;
    std::size_t wordEnd = lengthOfWord(text);  // the end of the known word that `at` is in; 0 outside of known words
    std::size_t at = 0;
    for (char32_t before = take(text, at); at < text.size();) {
        const std::size_t here = at;
        const char32_t after = take(text, at);
        isJapanese |= isKana(before) || isKana(after);
        if (mayBreak(before, after) && (character == 0 || !isLoneEnd(text, here))) {
            character = here;
            if (here >= wordEnd && !(isKatakana(before) && isKatakana(after))) word = here;
            const bool ends = here >= wordEnd && endsPhrase(secondLast, before, text.substr(here));
            if (ends || here == wordEnd) phrase = here, isPhraseWhole = ends || isEnding(before);
        }
        if (here >= fitting && !isSpace(after)) break;  // spaces need no room at the end
        if (here >= wordEnd) {
            const std::size_t length = isHanOrKana(after) ? lengthOfWord(text.substr(here)) : 0;
            wordEnd = length > 0 ? here + length : 0;
        }
        secondLast = std::exchange(before, after);
    }
    // A better place to break counts only if the line stays more than a third full.
    if (character == 0) return {};
    LineEnd end{character, LineEnd::BetweenLetters};
    if (word > end.at / 3) end = {word, LineEnd::BehindWord};
    if (isJapanese && phrase > end.at / 3) end = {phrase, isPhraseWhole ? LineEnd::BehindPhrase : LineEnd::BehindWord};
    const LineEnd clause = lastClause(text, end.at, fitting);
    return clause.at > 0 ? clause : end;
}

}  // namespace engine::lineBreaks
