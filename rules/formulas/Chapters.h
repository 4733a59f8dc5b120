#pragma once

#include <string>

#include "rules/Ids.h"
#include "rules/tables/RestaurantRows.h"

namespace chapters {

enum class Lock { open, restaurantLevel, playerLevel };
// What still keeps the player from choosing a chapter.
inline Lock lockOf(const ChapterRow& chapter, int restaurantLevel, int playerLevel) {
    if (restaurantLevel < chapter.res_lv_limit) return Lock::restaurantLevel;
    if (playerLevel < chapter.player_lv_limit) return Lock::playerLevel;
    return Lock::open;
}

// The level on a chapter's badge: the player's, where the restaurant's can grow no further.
struct Badge {
    int level;
    bool ofPlayer;
};
inline Badge badgeOf(const ChapterRow& chapter) {
    if (chapter.res_lv_limit >= Max_CT_Level && chapter.player_lv_limit != 0) return {chapter.player_lv_limit, true};
    return {chapter.res_lv_limit, false};
}

// Guests who look for charming staff: a team comes in when a number drawn from 1 to 100 is above this.
inline int chanceToBeTurnedAway(const ChapterRow& chapter, int staffCharm) {
    if (chapter.charm <= 0 || staffCharm >= chapter.charm) return 0;
    return (chapter.charm - staffCharm) * 100 / chapter.charm;
}

// Whether the story that a chapter begins with is due; `first` is its first line.
inline bool playsStory(const StoryRow& first, int restaurantLevel, int playerLevel, int timesPlayed) {
    return restaurantLevel >= first.res_lvl && restaurantLevel <= first.res_lvl_max &&
           playerLevel >= first.player_lvl && playerLevel <= first.player_lvl_max && timesPlayed < first.active_times;
}
// Under which setting those times are counted. Devices have stored it in this form.
inline std::string storyCountKey(int player_id, int chapter_id) {
    return "StoryPlayerIdChapteId" + std::to_string(player_id) + std::to_string(chapter_id);
}

}  // namespace chapters
