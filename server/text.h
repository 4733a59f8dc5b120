#pragma once

#include <string_view>

// What players write. It is UTF-8: a message with anything else is not read.

// Whether a reader sees all of it: no character is invisible, and a space stands only between two others.
bool isPlainName(std::string_view name);
