#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/QVutil.h"

// The marks in what stories say. They differ by edition: "plain *stressed# plain", in Japan also "@large#", "&small#",
// and lines of their own.
namespace StoryText {

inline const std::vector<engine::Color> colors{{104, 38, 12}, {255, 60, 0}, {0, 255, 0}};  // after "#", "*" and "$"

std::vector<ColorTextRun> runsOf(std::string_view text);
// In Korea "@@" stands for the player's name.
std::string getGsubStr(std::string_view text);

}  // namespace StoryText
