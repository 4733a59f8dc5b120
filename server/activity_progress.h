#pragma once

#include <vector>

#include "reward.pb.h"
#include "server/activities_save.pb.h"

struct Activity;
struct Visit;

// What was earned in an activity that is over, and not claimed.
void mailPrizes(Visit& visit, const std::vector<wire::RewardItemData>& prizes);
bool countsPayments(const Activity& activity);
// An activity is over: what the player has earned in it and not claimed comes by mail.
void mailUnclaimed(Visit& visit, const Activity& ended, save::ActivityProgress& progress);

// What is stored of the player in one activity, and of one of its rows. Empty at first.
save::ActivityProgress& progressOf(Visit& visit, int active_id);
save::ActivityProgress::Row& rowOf(save::ActivityProgress& progress, int id);
