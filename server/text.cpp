#include "server/text.h"

#include <algorithm>
#include <string>

#include "engine/Strings.h"

namespace {

// Control characters, blanks other than the space, fillers, direction marks, and characters that only change the one
// before.
constexpr std::pair<char32_t, char32_t> unseen[] = {
    {0x0000, 0x001f}, {0x007f, 0x00a0},   {0x00ad, 0x00ad},   {0x0300, 0x036f},  {0x061c, 0x061c}, {0x115f, 0x1160},
    {0x1680, 0x1680}, {0x17b4, 0x17b5},   {0x180b, 0x180f},   {0x2000, 0x200f},  {0x2028, 0x202f}, {0x205f, 0x206f},
    {0x2800, 0x2800}, {0x3000, 0x3000},   {0x3164, 0x3164},   {0xfe00, 0xfe0f},  {0xfeff, 0xfeff}, {0xffa0, 0xffa0},
    {0xfff0, 0xffff}, {0x1bca0, 0x1bca3}, {0x1d173, 0x1d17a}, {0xe0000, 0xe0fff}};

bool isUnseen(char32_t character) {
    return std::ranges::any_of(
        unseen, [=](const auto& range) { return character >= range.first && character <= range.second; });
}

}  // namespace

bool isPlainName(std::string_view name) {
    if (name.empty() || name.starts_with(' ') || name.ends_with(' ') || name.find("  ") != name.npos) return false;
    while (!name.empty()) {
        if (isUnseen(engine::utf8::next(name))) return false;
    }
    return true;
}
