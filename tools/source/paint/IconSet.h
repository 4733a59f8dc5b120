// The icon set that art/icons is filled from: icons.json of an Iconify package.
#pragma once

#include "Studio.h"

// Copies an icon of the set on demand. The set is read when the first one is missing.
IconSource iconsFrom(const std::filesystem::path& iconsJson);
