#pragma once

#include <array>

// What friends may do for each other.
namespace friendship {

inline constexpr int most = 50;
inline constexpr int pointsADay = 10;       // given, and as many claimed
inline constexpr int daysBetweenSales = 3;  // in friends' restaurants; the mail that brings the money says "three days"

// A friend's `is_get_friend_point`.
enum Point { noPoint, pointWaits, bonusPointWaits, pointClaimed };
// The answer to a request.
enum Answer { accepted = 1, refused };

// How long a dish of this grade stays on sale in a friend's restaurant.
inline int hoursOnSale(int grade) { return std::array{1, 1, 1, 1, 2, 4, 6, 8, 10, 12, 12, 12}.at(grade); }

}  // namespace friendship

namespace chats {

// A line's `type`. Shouts show in the world chat and on the ticker, notices on the ticker alone.
enum LineType { playerLine = 1, warReport, shout, recruitmentNotice };

inline constexpr int longestLine = 120;  // characters
inline constexpr int worldLevel = 3;     // level that a restaurant needs before its owner can write in the world chat
inline constexpr int worldPause = 10;    // seconds between two such lines
inline constexpr int worldHistory = 40;  // lines that players who come later can read

}  // namespace chats
