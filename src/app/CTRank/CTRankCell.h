#pragma once

#include "app/LayoutMap.h"
#include "league.pb.h"

// One line of a board: a row of the list, or the bar with the player's own place.
namespace CTRankCell {

// The row holds both kinds, that of the first three and that of the rest, and shows the one that the place calls for.
void showRow(const LayoutMap& row, int board, const wire::RankPlayerData& entry);
// With a `total`, a place beyond the first hundred reads as a share of the board.
void showOwn(const LayoutMap& bar, int board, const wire::SGetSelfRank& own, int total);

}  // namespace CTRankCell
