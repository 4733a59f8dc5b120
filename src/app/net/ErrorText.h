#pragma once

#include <optional>
#include <string>

// What the player reads for a result code; nothing for a code without a text.
std::optional<std::string> error_message_string(int code);
