#pragma once

#include "server/save.pb.h"

class Game;

// Adds the missions that are new since the player was last seen: all at first, later those of the day and the week.
void renewMissions(const Game& game, save::Player& player);
