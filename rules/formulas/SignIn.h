#pragma once

#include <algorithm>

#include "rules/tables/PlayerRows.h"

namespace signin {

inline constexpr int week = 7;
inline constexpr int fullRewardDays = 25;  // signed days of a month that count as full attendance

// Whether a day of the weekly page is marked: `signedBefore` days were signed, not counting today.
inline bool isMarked(int day, int signedBefore, bool signedToday) {
    return day <= signedBefore || (signedToday && day == signedBefore + 1);
}
// The day whose reward a sign-in has just brought.
inline int dayJustSigned(int signedBefore) { return std::min(signedBefore + 1, week); }

// Whether the reward for full attendance can be claimed. `today` is the row of today's day of the year.
inline bool canClaimFullAttendance(int signedThisMonth, const SignRow* today) {
    return signedThisMonth >= fullRewardDays && today && today->full_reward != 0;
}

}  // namespace signin
