#pragma once

#include <string>

// What the screens that show a board have in common: the ranking, the league, the adverts and the activities.

// The answers come as QvEvent::GetRankList and QvEvent::GetSelfRank.
void askForBoard(int board);
void askForOwnRank(int board);

inline bool hasMedal(int place) { return place >= 1 && place <= 3; }
std::string medalOf(int place);

inline constexpr int lastPlainPlace = 100;
// Later places read as a share of the board, where its size is known.
std::string placeText(int place, int count);

// No picture for a head that the table doesn't know.
std::string headIconOf(int head_id);
