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
// One row of st_reward_pool that the player's levels allow, by its weight.
wire::RewardItemData drawFromPool(
    Visit& visit, int pool_id, const std::function<int(int item_id)>& timesAsOften = [](int) { return 1; });
// A group of st_reward, with its pools drawn.
std::vector<wire::RewardItemData> rewardsOf(Visit& visit, int reward_id);

// Gives the player one reward and tells the client.
void grant(Visit& visit, int kind, int id, int number);
void grant(Visit& visit, const wire::RewardItemData& item);
// True for what the player has for ever already: granting it changes nothing.
bool isOwnedForEver(const Visit& visit, int kind, int id);
// The same for a whole group; returns what that was.
std::vector<wire::RewardItemData> grantGroup(Visit& visit, int reward_id);
