#pragma once

#include <string>

#include "server/save.pb.h"

class Transaction;
struct Visit;

// Makes a player with what all begin with. The guide through the first minutes counts on exactly this.
Visit& newPlayer(Transaction& transaction, const std::string& name);
// The same for one whose record is empty.
void beginAnew(Visit& visit);

struct Placement {
    int config_id, m, n, direction;
};
// A new piece that stands in the room.
void put(save::Player& player, const Placement& place);
// Covers the floor and the two back walls.
void lineRoom(save::Player& player, int floor, int wallpaper);
