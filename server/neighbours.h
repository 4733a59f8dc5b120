#pragma once

#include <vector>

class Transaction;

// The ids of a dozen made-up players, from the smallest restaurant to the largest, so that a player who is alone has
// somebody to befriend, visit and compete with. They are ordinary players, but no account leads to them. The first call
// creates them, so call this before searching or ranking all players.
std::vector<int> neighbours(Transaction& transaction);
bool isNeighbour(Transaction& transaction, int player_id);
