#pragma once

#include <functional>
#include <vector>

#include "reward.pb.h"
#include "rules/Reward.h"

struct Visit;

// The kind is a Reward_Type. The number counts pieces, or for head icons and materials the seconds that they can be
// used, -1 for ever.
wire::RewardItemData reward(int kind, int id, int number);
inline wire::RewardItemData reward(const Reward& item) {
    return reward(item.reward_type, item.item_id, int(item.number));
}
// Draws a row of st_reward_pool by its weight, among those that the player's levels allow. `timesAsOften` returns a
// factor for the weight of an item.
wire::RewardItemData drawFromPool(
    Visit& visit, int pool_id, const std::function<int(int item_id)>& timesAsOften = [](int) { return 1; });
// The rewards in a group of st_reward. If a row of the group names a pool, its rewards are drawn from there.
std::vector<wire::RewardItemData> rewardsOf(Visit& visit, int reward_id);

// Gives the player one reward and tells the client.
void grant(Visit& visit, int kind, int id, int number);
void grant(Visit& visit, const wire::RewardItemData& item);
// Whether the player already has this reward for ever. Granting it again then brings him its value instead.
bool isOwnedForEver(const Visit& visit, int kind, int id);
// Gives the player all rewards of a group in st_reward, and returns them.
std::vector<wire::RewardItemData> grantGroup(Visit& visit, int reward_id);
