#pragma once

#include <vector>

struct Visit;

std::vector<int> friendsOf(Visit& visit);
bool isFriend(Visit& visit, int player_id);
// Whether the visit's player has that one on the blacklist.
bool blocks(Visit& visit, int player_id);
