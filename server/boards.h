#pragma once

#include <cstdint>
#include <vector>

class Transaction;
class World;
struct Visit;

struct Standing {
    int player_id;
    std::int64_t score;
    std::int64_t reached = 0;  // when; the first to have a score stands ahead, and equals share a place
};
using Standings = std::vector<Standing>;

// Told when somebody looks at a board of rules/formulas/Boards.h. The domain that keeps it enters the players, in any
// order.
struct BoardWanted {
    int id;
    Standings& board;
};

// The best first.
Standings standings(Visit& visit, int board_id);
void sortBestFirst(Standings& board);
// From 1; 0 for a player who is not on the board.
int placeOf(const Standings& board, int player_id);

// The grade in which a restaurant is rated, from 1.
int gradeOf(Transaction& transaction, int player_id);

// On the players' clock, by which contests open and close.
int hourOfDay(const World& game, std::int64_t time);
