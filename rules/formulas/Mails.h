#pragma once

#include <cstdint>

#include "rules/Days.h"

namespace mails {

enum Status { unread = 1, read = 2, claimed = 3 };

// When a mail that was sent at this time leaves the mailbox.
constexpr std::int64_t endOf(std::int64_t sent, bool hasRewards) { return sent + (hasRewards ? 30 : 7) * secondsADay; }

constexpr bool isToClaim(int status, bool hasRewards) { return status != claimed && hasRewards; }
// Read, with nothing left to claim: it may be deleted.
constexpr bool isDone(int status, bool hasRewards) { return status == claimed || (status == read && !hasRewards); }

}  // namespace mails
