#pragma once

#include "app/LayoutMap.h"
#include "league.pb.h"

// Shows one line of a ranking: a row of the list, or the bar with the player's own place.
namespace CTRankCell {

// Shows a row of the list. The layout has one design for the top three and one for the rest; the row's rank decides
// which one shows.
void showRow(const LayoutMap& row, int board, const wire::RankPlayerData& entry);
// Shows the player's own place. Beyond the first hundred, shows it as a percentage of the `total` players, unless that
// is 0.
void showOwn(const LayoutMap& bar, int board, const wire::SGetSelfRank& own, int total);

}  // namespace CTRankCell
