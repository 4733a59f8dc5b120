#pragma once

#include "engine/Strings.h"

// Functions that count the characters of a text instead of its bytes. The first character is number 1.
namespace UTF8String {

inline int len(std::string_view str) { return static_cast<int>(engine::utf8::length(str)); }

inline std::string sub(std::string_view str, int startChar, int numChars) {
    if (numChars <= 0) return "";
    const int from = startChar > 1 ? startChar - 1 : 0;
    return std::string(engine::utf8::part(str, static_cast<std::size_t>(from), static_cast<std::size_t>(numChars)));
}

}  // namespace UTF8String
