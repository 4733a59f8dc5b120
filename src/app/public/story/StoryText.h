#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/QVutil.h"

// The marks in what stories say. They differ by edition: "plain *stressed# plain", in Japan also "@large#", "&small#",
// and lines of their own.
namespace StoryText {

std::vector<ColorTextRun> runsOf(std::string_view text);
// By the colour marks alone, in every edition.
std::vector<ColorTextRun> coloredRunsOf(std::string_view text);
// Lines break between words where the text has spaces. Without a width there is one line; without runs, nothing.
engine::Ref<engine::RichText> lay(std::vector<ColorTextRun> runs, double fontSize, double width = 0);
// In Korea "@@" stands for the player's name.
std::string getGsubStr(std::string_view text);

}  // namespace StoryText
