#pragma once

#include <string_view>

// Korean has two types: a quiet one for what is read, and one for signs, which are taken in at a glance: headings,
// buttons, tabs, amounts. The texts of the screens (TextLayout.cpp) and those of painted pictures (Strokes.cpp of the
// painter) go by the same rule: words are read that are smaller than this and have no outline.
namespace engine::reading {

constexpr double smallestSign = 30;

// "3일" and "1시간 20분" are amounts with their units; "15배로" is a part of a sentence.
inline bool hasWords(std::string_view text) {
    unsigned char before = 0;
    for (const unsigned char lead : text) {
        if ((lead & 0xC0) == 0x80) continue;  // the rest of a character
        const bool isHangul = lead >= 0xEA && lead <= 0xED, wasHangul = before >= 0xEA && before <= 0xED;
        if (isHangul && !wasHangul && !(before >= '0' && before <= '9')) return true;
        before = lead;
    }
    return text.ends_with("로");
}

// Small letters without an outline are thin, and look paler than they are: how much darker a text is set, the more, the
// paler its colour.
inline double darker(int red, int green, int blue) {
    constexpr double usual = 64, palest = 150, kept = 0.6;
    const double light = (3 * red + 6 * green + blue) / 10.0;
    return light <= usual || light >= palest ? 1 : (usual + kept * (light - usual)) / light;
}

}  // namespace engine::reading
