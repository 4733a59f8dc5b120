#pragma once

#include <vector>

class Transaction;

// The ids of a dozen made-up players, from the smallest restaurant to the largest, so that who plays alone has somebody
// to befriend, visit and compete with. They are ordinary players that no account leads to, and move in when first asked
// for: ask before searching or ranking all players.
std::vector<int> neighbours(Transaction& transaction);
bool isNeighbour(Transaction& transaction, int player_id);
