#pragma once

#include <string>

#include "server/save.pb.h"

class Game;

// What a player begins with. The guide through the first minutes counts on exactly this.
save::Player newPlayer(const Game& game, const std::string& name);
