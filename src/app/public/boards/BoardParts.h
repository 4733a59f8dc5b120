#pragma once

#include <string>

// Functions for the screens that show a board: the ranking, the league, the adverts and the activities.

// Request a board, or the player's own rank on it. The replies arrive as QvEvent::GetRankList and QvEvent::GetSelfRank.
void askForBoard(int board);
void askForOwnRank(int board);

inline bool hasMedal(int place) { return place >= 1 && place <= 3; }
std::string medalOf(int place);

inline constexpr int lastPlainPlace = 100;
// Returns a place as text. After `lastPlainPlace` it is a percentage of `count`, the size of the board, if that is
// known.
std::string placeText(int place, int count);

// Returns the picture's path, or an empty one for a head that the table doesn't know.
std::string headIconOf(int head_id);
