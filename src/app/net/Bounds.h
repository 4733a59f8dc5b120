#pragma once

#include <string>

namespace google::protobuf {
class Message;
}

// The most entries in a list, whether it comes in one message or grows by one entry a message, like the mailbox.
inline constexpr int longestList = 5000;

// Cuts a message from the server down to what the game can show and calculate with, before any handler reads it: lists
// and texts to a maximum length, numbers to a size at which sums and products don't overflow. No honest server comes
// near these bounds. Returns whether anything was cut.
bool cutToBounds(google::protobuf::Message& message);
// Returns the text, cut to the same maximum length. For texts from the web.
std::string cutToBounds(std::string text);
