#pragma once

struct Visit;

bool isFriend(Visit& visit, int player_id);
// Whether the visit's player has `player_id` on the blacklist.
bool blocks(Visit& visit, int player_id);
