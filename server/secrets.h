#pragma once

#include <string>
#include <string_view>

// A text that nobody can guess.
std::string newSecret();
// By which a text can be known again, but not read (SHA-256).
std::string digestOf(std::string_view text);
// Two digits a byte, in lower case.
std::string hexOf(std::string_view bytes);
