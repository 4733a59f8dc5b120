#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// What changes the picture before it or joins it to the next, as a colour of skin does. No font of ours has what comes
// of it, so nothing is drawn, and the pictures stand side by side.
bool isModifier(char32_t character);

// The fonts texts are set in. A font that lacks a character borrows it from the next one of its family, so that any
// mix of Hangul, Han, Kana and Latin shows.
class Fonts {
public:
    Fonts();
    ~Fonts();
    Fonts(const Fonts&) = delete;
    Fonts& operator=(const Fonts&) = delete;

    using Family = std::uint32_t;
    using Glyph = std::uint32_t;  // of one font; 0 draws nothing

    // "ja" and "zh_CN" have their own forms of Han characters; all else is set as Korean. For texts laid out from now
    // on.
    void setLanguage(std::string code);

    // By file name. A file of that name below "fonts" wins; other names give the default family. What is read has a
    // quieter one (see Reading.h).
    Family family(const std::string& name, bool isRead = false);
    // Whether it differs in all letters, not only in figures and Latin ones.
    bool hasReadingFont() const { return language.empty(); }

    struct Metrics {
        Glyph glyph = 0;
        float advance = 0;  // for a text of size 1
    };
    Metrics find(Family family, char32_t character);

    struct Image {
        int width = 0, height = 0;
        int left = 0, top = 0;               // from the pen on the baseline to the upper left corner, y up
        std::vector<std::uint8_t> coverage;  // one byte a pixel, top row first
    };
    // `outline` > 0 gives the letter grown by so many pixels to every side.
    Image draw(Glyph glyph, double pixelSize, double outline);

private:
    struct Impl;
    std::unique_ptr<Impl> impl;
    std::string language;
};

inline Fonts fonts;

}  // namespace engine
