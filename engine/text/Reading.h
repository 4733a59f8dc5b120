#pragma once

#include <string_view>

// There are two typefaces: a quiet one for texts that are read, and one for signs, which are taken in at a glance, such
// as headings, buttons, tabs and amounts. A text gets the quiet typeface if it has words, is smaller than
// `smallestSign` and has no outline. The texts of the screens (TextLayout.cpp) and those of painted pictures
// (Strokes.cpp of the painter) follow this rule.
//
// Korean has its own font for reading. In Japanese and Chinese, only figures and Latin letters differ: among words they
// are as light as the words, unless the text is there for its amount.
namespace engine::reading {

constexpr double smallestSign = 30;

// Whether a text has words. One or two letters after a figure are its unit, not a word: "3일", "1시간 20분", "10分钟".
inline bool hasWords(std::string_view text) {
    int unitLettersLeft = 0;
    for (const unsigned char lead : text) {
        if ((lead & 0xC0) == 0x80) continue;                 // a further byte of a character
        const bool isLetter = lead >= 0xE3 && lead <= 0xED;  // Kana, Han or Hangul
        if (isLetter && unitLettersLeft == 0) return true;
        unitLettersLeft = lead >= '0' && lead <= '9' ? 2 : isLetter ? unitLettersLeft - 1 : 0;
    }
    return false;
}

// Whether a text is there for its amount, as odds, thresholds and bonuses are: "8%", "指導力 +60".
inline bool tellsAmount(std::string_view text) { return text.find('%') != text.npos || text.find(" +") != text.npos; }

// The factor that darkens the colour of small letters without an outline, as they are thin and look paler than they
// are. The paler the colour, the more it is darkened; from `palest` on it stays as it is.
inline double darker(int red, int green, int blue) {
    constexpr double usual = 64, palest = 150, kept = 0.6;
    const double light = (3 * red + 6 * green + blue) / 10.0;
    return light <= usual || light >= palest ? 1 : (usual + kept * (light - usual)) / light;
}

}  // namespace engine::reading
