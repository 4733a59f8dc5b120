#pragma once

#include "reward.pb.h"

struct Visit;
namespace save {
class Card;
}

// How many days the card has left after today.
int daysLeft(const Visit& visit, const save::Card& card);
// Adds these days to those that the card has left. If it has none left, today is the first of them.
void extendCard(Visit& visit, save::Card& card, int days, const wire::RewardItemData& daily);
// Mails what the card owes up to today, also for the days on which the player was away.
void payCard(Visit& visit, save::Card& card);
