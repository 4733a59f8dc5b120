#pragma once

#include <string_view>

// Checks what players write. Their texts are always UTF-8: a message with anything else is rejected.

// Whether readers can see the whole name: no character is invisible, and each space stands alone between two other
// characters.
bool isPlainName(std::string_view name);
