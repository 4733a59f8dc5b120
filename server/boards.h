#pragma once

#include <cstdint>
#include <vector>

class Transaction;
class World;
struct Visit;

struct Standing {
    int player_id;
    std::int64_t score;
    // When the player reached the score. Of players with equal scores, the earlier one is ahead. If the times are equal
    // too, the players share a place.
    std::int64_t reached = 0;
};
using Standings = std::vector<Standing>;

// Event for when a player looks at a board of rules/formulas/Boards.h. The domain that keeps its scores fills in the
// players, in any order.
struct BoardWanted {
    int id;
    Standings& board;
};

// Returns this board, the best player first.
Standings standings(Visit& visit, int board_id);
void sortBestFirst(Standings& board);
// The player's place, from 1. 0 if he is not on the board.
int placeOf(const Standings& board, int player_id);

// The grade in which a restaurant is rated, from 1.
int gradeOf(Transaction& transaction, int player_id);

// The hour on the players' clock, by which contests open and close.
int hourOfDay(const World& game, std::int64_t time);
