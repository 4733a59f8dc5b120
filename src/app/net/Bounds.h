#pragma once

#include <string>

namespace google::protobuf {
class Message;
}

// Also for a list that grows by one message an entry.
inline constexpr int longestList = 5000;

// Cuts a message from the server down to what the game can show and reckon with, before anybody reads it: lists and
// texts to a length, numbers to a size that sums and products survive. No honest server comes near these bounds.
// Answers whether anything was cut.
bool cutToBounds(google::protobuf::Message& message);
// The same for a text that came from the web.
std::string cutToBounds(std::string text);
