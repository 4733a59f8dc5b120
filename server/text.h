#pragma once

#include <string>
#include <string_view>

// Two digits a byte, in lower case.
std::string hexOf(std::string_view bytes);

// What players write. It is UTF-8: a message with anything else is not read.

// Whether a reader sees all of it: no character is invisible, and a space stands only between two others.
bool isPlainName(std::string_view name);
