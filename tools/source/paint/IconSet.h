// The icon set that art/icons is filled from: icons.json of an Iconify package.
#pragma once

#include "Studio.h"

// Returns a source that copies icons of the set on demand. The set is read when the first icon is missing.
IconSource iconsFrom(const std::filesystem::path& iconsJson);
