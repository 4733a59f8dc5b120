#include "app/public/story/StoryText.h"

#include <algorithm>
#include <ranges>

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "engine/ui/RichText.h"

using namespace engine;

namespace {

using Runs = std::vector<ColorTextRun>;

constexpr Color colors[] = {{104, 38, 12}, {255, 60, 0}, {0, 255, 0}};  // after "#", "*" and "$"
constexpr Color plainInJapan{108, 38, 12}, red{255, 0, 0};
struct Marker {
    std::string_view mark;
    Color color;
    double scale;
};
constexpr Marker markers[] = {{"*@", red, 1.2},         {"*&", red, 0.8},         {"*", red, 1},
                              {"@", plainInJapan, 1.2}, {"&", plainInJapan, 0.8}, {"#", plainInJapan, 1}};

// A marker applies up to the next "#". If none follows, it is an ordinary character.
void getFormatTexts(std::string_view piece, Runs& runs) {
    const auto add = [&runs](std::string_view text, Color color = plainInJapan, double scale = 1) {
        if (!text.empty()) runs.push_back({std::string(text), color, scale});
    };
    for (auto close = piece.find('#'); close != piece.npos; close = piece.find('#')) {
        const std::string_view closed = piece.substr(0, close + 1);
        const Marker& marker =
            *std::ranges::find_if(markers, [&](const Marker& m) { return closed.find(m.mark) != closed.npos; });
        const auto at = closed.find(marker.mark), begin = std::min(at + marker.mark.size(), close);
        add(closed.substr(0, at));
        add(closed.substr(begin, close - begin), marker.color, marker.scale);
        piece.remove_prefix(close + 1);
    }
    add(piece);
}

Runs setTextStyle(std::string_view text) {
    Runs runs;
    for (const auto piece : std::views::split(text, '\n')) {
        if (piece.empty()) continue;
        if (!runs.empty()) runs.back().newLine = true;
        getFormatTexts({piece.begin(), piece.end()}, runs);
    }
    return runs;
}

}  // namespace

Runs StoryText::runsOf(std::string_view text) {
    return edition().hasOwnStoryMarks ? setTextStyle(text) : coloredRunsOf(text);
}

// Inserts the player's name last, so that it is never read as marks.
Runs StoryText::coloredRunsOf(std::string_view text) {
    constexpr std::string_view marks = "#*$";
    Runs runs;
    for (Color color = colors[0]; !text.empty();) {
        const auto mark = std::min(text.find_first_of(marks), text.size());
        if (mark > 0) runs.push_back({getGsubStr(text.substr(0, mark)), color});
        if (mark == text.size()) break;
        color = colors[marks.find(text[mark])];
        text.remove_prefix(mark + 1);
    }
    return runs;
}

std::string StoryText::getGsubStr(std::string_view text) {
    std::string result(text);
    if (!edition().namesPlayerInStories) return result;
    const std::string& name = RoleData->player_info.name;
    for (auto at = result.find("@@"); at != result.npos; at = result.find("@@", at + name.size()))
        result.replace(at, 2, name);
    return result;
}

Ref<RichText> StoryText::lay(Runs runs, double fontSize, double width) {
    return QVutil->getColorTxt("",
                               {.fontSize = fontSize, .width = width, .split = [&](std::string_view) { return runs; }});
}
