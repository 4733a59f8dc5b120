#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/QVutil.h"

// Reads the marks in the texts of stories. The marks differ by edition: "plain *stressed# plain", in Japan also
// "@large#", "&small#", and line breaks.
namespace StoryText {

std::vector<ColorTextRun> runsOf(std::string_view text);
// Reads only the colour marks, in every edition.
std::vector<ColorTextRun> coloredRunsOf(std::string_view text);
// Lays out the text in lines, which break between words if the text has spaces. Without a width there is one line;
// without runs, the result is null.
engine::Ref<engine::RichText> lay(std::vector<ColorTextRun> runs, double fontSize, double width = 0);
// Replaces "@@" with the player's name, in the Korea edition.
std::string getGsubStr(std::string_view text);

}  // namespace StoryText
