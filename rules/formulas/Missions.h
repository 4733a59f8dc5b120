#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <optional>

#include "rules/tables/PlayerRows.h"

namespace missions {

// What a mission asks for: column type_id of st_mission. The target is its param2.
enum Condition : int {
    DONE_AT_ONCE = 1,
    REACH_RESTAURANT_LEVEL = 2,
    REACH_PLAYER_LEVEL = 3,
    SERVE_GUESTS = 10,
    END_SEASON = 11,
    DEVELOP_DISHES = 12,
    RECRUIT = 13,
    SELL_DISHES = 14,
    EARN_GOLD = 15,
    SEND_FRIEND_POINTS = 16,
    LIKE_ADVERTS = 17,
    OWN_PETS = 18,
    SELL_RECIPE = 19,  // the recipe is param1
    MET_OR_NOT = 20,   // no mission has it now
    OWN_RECIPES = 21,
    FEED_PETS = 22,
    ENTER_LEAGUE = 23,
    TABLES_OF_LEVEL = 24,  // of level param1 or higher, like the next two
    CHECKOUTS_OF_LEVEL = 25,
    STOVES_OF_LEVEL = 26,
    OWN_DECORATIONS = 27,
    DISH_ON_MENU = 39,  // of grade param1 or better; here param2 is the recipe
};

// Conditions that are met or not have the target 1, whatever their parameters say.
inline int target(const MissionRow& mission) {
    const int asked = mission.type_id;
    return asked == END_SEASON || asked == MET_OR_NOT || asked == DISH_ON_MENU ? 1 : mission.param2;
}

// The place of a mission in the main series, with which its text begins: "(71) ". 0 for all other missions.
inline int placeOnRoad(const MissionRow& mission) {
    int place = 0;
    std::sscanf(mission.mission_desc.c_str(), "(%d)", &place);
    return place;
}

// The player's progress in a mission, as the list of missions shows it. `reported` is the server's count, if it sent
// one.
inline std::int64_t progress(const MissionRow& mission, std::optional<std::int64_t> reported, bool claimed) {
    const std::int64_t count = reported.value_or(target(mission));
    return claimed ? std::max<std::int64_t>(count, target(mission)) : count;
}

inline std::int64_t secondsLeft(std::int64_t begin, std::int64_t lifetime, std::int64_t now) {
    return std::max<std::int64_t>(begin + lifetime - now, 0);
}

// Whether a mission that is claimed, or whose time is over, is still listed.
inline bool staysListed(const MissionRow& mission) { return mission.visiable2 == 1; }

}  // namespace missions
