#pragma once

#include <string>
#include <string_view>

// A text that nobody can guess.
std::string newSecret();
// The SHA-256 digest of a text, by which it can be recognised but not read.
std::string digestOf(std::string_view text);
// Two digits a byte, in lower case.
std::string hexOf(std::string_view bytes);
