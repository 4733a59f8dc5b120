#pragma once

#include <vector>

#include "reward.pb.h"
#include "server/activities_save.pb.h"

struct Activity;
struct Visit;

// Mails `prizes` with a letter which says that the player hadn't claimed them when the activity ended.
void mailPrizes(Visit& visit, const std::vector<wire::RewardItemData>& prizes);
bool countsPayments(const Activity& activity);
// Mails the rewards for all tiers that the player has reached in the ended activity and not claimed. From then on they
// count as claimed.
void mailUnclaimed(Visit& visit, const Activity& ended, save::ActivityProgress& progress);

// The player's stored progress in one activity, and in one of its rows. Empty at first.
save::ActivityProgress& progressOf(Visit& visit, int active_id);
save::ActivityProgress::Row& rowOf(save::ActivityProgress& progress, int id);
