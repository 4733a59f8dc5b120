#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Whether the character changes the emoji before it, as a skin colour does, or joins it to the next one. None of our
// fonts has the combined pictures, so these characters draw nothing, and joined emoji stand side by side.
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

    // Sets the language of the texts that are laid out from now on. "ja" and "zh_CN" have their own forms of Han
    // characters; any other code counts as Korean.
    void setLanguage(std::string code);

    // Finds a font family by file name. If "fonts" has a file of that name, it is the family's first font; other names
    // give the default family. `isRead` gives the quieter family for texts that are read (see Reading.h).
    Family family(const std::string& name, bool isRead = false);
    // Whether the family for reading has a font of its own for all letters, not only for figures and Latin ones.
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
    // With an `outline`, the letter is larger by that many pixels on every side.
    Image draw(Glyph glyph, double pixelSize, double outline);

private:
    struct Impl;
    std::unique_ptr<Impl> impl;
    std::string language;
};

inline Fonts fonts;

}  // namespace engine
