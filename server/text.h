#pragma once

#include <string>
#include <string_view>

// What players write. It is UTF-8: a message with anything else is not read.

// In characters.
int lengthOf(std::string_view text);
// Whether a reader sees all of it: no character is invisible, and a space stands only between two others.
bool isPlainName(std::string_view name);

// A text of the tables, with the value in its first place, "%s" or "%d".
std::string withValue(std::string_view pattern, const std::string& value);
