#pragma once

#include <string_view>

// The lighter face, for texts that are read at length. A layout that names it keeps it in every edition.
inline constexpr std::string_view bodyFont = "NotoSansCJK-Regular.ttc";
