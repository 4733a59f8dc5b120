#pragma once

#include <string_view>

// There are two types: a quiet one for what is read, and one for signs, which are taken in at a glance: headings,
// buttons, tabs, amounts. Words are read that are smaller than this and have no outline. The texts of the screens
// (TextLayout.cpp) and those of painted pictures (Strokes.cpp of the painter) go by this rule.
//
// Korean has a font of its own for what is read. In Japanese and Chinese only figures and Latin letters differ: among
// words they are as light as these, unless the text is there for its amount.
namespace engine::reading {

constexpr double smallestSign = 30;

// One or two letters behind a figure are its unit, and no word: "3일", "1시간 20분", "10分钟".
inline bool hasWords(std::string_view text) {
    int unitLettersLeft = 0;
    for (const unsigned char lead : text) {
        if ((lead & 0xC0) == 0x80) continue;                 // the rest of a character
        const bool isLetter = lead >= 0xE3 && lead <= 0xED;  // Kana, Han or Hangul
        if (isLetter && unitLettersLeft == 0) return true;
        unitLettersLeft = lead >= '0' && lead <= '9' ? 2 : isLetter ? unitLettersLeft - 1 : 0;
    }
    return false;
}

// Odds, thresholds and bonuses: "8%", "指導力 +60".
inline bool tellsAmount(std::string_view text) { return text.find('%') != text.npos || text.find(" +") != text.npos; }

// Small letters without an outline are thin, and look paler than they are: how much darker a text is set, the more, the
// paler its colour.
inline double darker(int red, int green, int blue) {
    constexpr double usual = 64, palest = 150, kept = 0.6;
    const double light = (3 * red + 6 * green + blue) / 10.0;
    return light <= usual || light >= palest ? 1 : (usual + kept * (light - usual)) / light;
}

}  // namespace engine::reading
