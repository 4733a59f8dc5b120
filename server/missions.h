#pragma once

#include <cstdint>

#include "server/save.pb.h"

class World;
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
    TABLES_OF_LEVEL = 24,  // param1 or more, like the next two
    CHECKOUTS_OF_LEVEL = 25,
    STOVES_OF_LEVEL = 26,
    OWN_DECORATIONS = 27,
    DISH_ON_MENU = 39,  // of grade param1 or better; here param2 is the recipe
};

// Adds the missions that are new since the player was last seen: all at first, later those of the day and the week.
void renewMissions(const World& game, save::Player& player);
// Something was done so many times. The parameter is the mission's param1.
void countMission(Visit& visit, Condition condition, std::int64_t times, int parameter = 0);
// Moves on the missions that ask for a state of things; the game calls it whenever a player has changed.
void checkMissions(Visit& visit);
