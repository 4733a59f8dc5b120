#pragma once

#include "reward.pb.h"

struct Visit;
namespace save {
class Card;
}

// The days that are still to come after today.
int daysLeft(const Visit& visit, const save::Card& card);
// Today is the first of its days. Refuses while the card still runs.
void startCard(Visit& visit, save::Card& card, int days, const wire::RewardItemData& daily);
// Mails what the card owes up to today, also for the days on which the player was away.
void payCard(Visit& visit, save::Card& card);
