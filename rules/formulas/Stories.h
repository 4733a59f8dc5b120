#pragma once

#include <string_view>
#include <vector>

#include "rules/tables/RestaurantRows.h"

namespace stories {

// What a text column holds if there is no text.
inline constexpr std::string_view none = "0";

// Speakers that are no particular pet or guest.
enum Speaker { teller = -1, narrator = 0, manager = 1 };
inline bool isGuestModel(int speaker) { return speaker >= 5001 && speaker <= 5999; }

// Whether a line is a branching one. Such a line has its own columns for text and voice, and goes on in the dialogue
// that is open.
inline bool isBranching(const StoryRow& line) { return line.story_type == 2; }

struct Choice {
    std::string_view text;
    int story_id, reward_id, mission_id;  // what follows from it; 0 = nothing
};
inline std::vector<Choice> choicesOf(const StoryRow& line) {
    std::vector<Choice> choices{{line.story2_desc1, line.story2_goto1, line.reward_id1, line.mission_id1},
                                {line.story2_desc2, line.story2_goto2, line.reward_id2, line.mission_id2},
                                {line.story2_desc3, line.story2_goto3, line.reward_id3, line.mission_id3}};
    std::erase_if(choices, [](const Choice& choice) { return choice.text == none; });
    return choices;
}

inline bool suitsLevels(const StoryRow& line, int restaurantLevel, int playerLevel) {
    return restaurantLevel >= line.res_lvl && restaurantLevel <= line.res_lvl_max && playerLevel >= line.player_lvl &&
           playerLevel <= line.player_lvl_max;
}

}  // namespace stories
