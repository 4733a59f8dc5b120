#pragma once

#include <string_view>

// The lighter typeface, for texts that are read at length. A layout that names this font keeps it, even in an edition
// that has only one font for all other texts.
inline constexpr std::string_view bodyFont = "NotoSansCJK-Regular.ttc";
