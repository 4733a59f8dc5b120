#pragma once

#include <string>

#include "server/save.pb.h"

class World;

// What a player begins with. The guide through the first minutes counts on exactly this.
save::Player newPlayer(const World& game, const std::string& name);
