#pragma once

#include "reward.pb.h"

struct Visit;
namespace save {
class Card;
}

// The days that are still to come after today.
int daysLeft(const Visit& visit, const save::Card& card);
// Adds these days to those that are left. Without any, today is the first.
void extendCard(Visit& visit, save::Card& card, int days, const wire::RewardItemData& daily);
// Mails what the card owes up to today, also for the days on which the player was away.
void payCard(Visit& visit, save::Card& card);
