#pragma once

#include <cstdint>

#include "server/save.pb.h"

class Game;
struct Visit;

// What a mission asks for: column type_id of st_mission. The target is its param2.
enum Condition {
    DONE_AT_ONCE = 1,
    REACH_RESTAURANT_LEVEL = 2,
    REACH_PLAYER_LEVEL = 3,
    SERVE_GUESTS = 10,
    DEVELOP_DISHES = 12,
    RECRUIT = 13,
    SELL_DISHES = 14,
    EARN_GOLD = 15,
    OWN_PETS = 18,
    SELL_RECIPE = 19,  // param1
    OWN_RECIPES = 21,
    OWN_DECORATIONS = 27,
};

// Adds the missions that are new since the player was last seen: all at first, later those of the day and the week.
void renewMissions(const Game& game, save::Player& player);
// Something was done once more, or so many times. The parameter is the mission's param1.
void countMission(Visit& visit, Condition condition, std::int64_t times, int parameter = 0);
// Something has reached a height.
void reachMission(Visit& visit, Condition condition, std::int64_t height);
