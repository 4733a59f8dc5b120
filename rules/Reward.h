#pragma once

#include <cstdint>
#include <vector>
#include "rules/Ids.h"

// Something that the player is given.
struct Reward {
    int reward_type = 0;  // a Reward_Type, which names the table that `item_id` leads to
    int item_id = 0;
    std::int64_t number = 0;  // of head icons and materials: seconds, -1 for ever; 0 = not counted

    friend bool operator==(const Reward&, const Reward&) = default;
};

// Whether rewards of this type are given for a time only: head icons and materials are.
constexpr bool isLent(int reward_type) { return reward_type == RW_MATERIALS || reward_type == RW_ICON; }
constexpr bool isLentForEver(const Reward& reward) { return isLent(reward.reward_type) && reward.number == -1; }

// Reads rewards from the entries of a message or the rows of a table, whatever their members are called.
template <class Records>
std::vector<Reward> rewardsOf(const Records& records) {
    std::vector<Reward> rewards;
    for (const auto& record : records) {
        if constexpr (requires { record.reward_type(); })
            rewards.push_back({record.reward_type(), record.item_id(), record.number()});
        else if constexpr (requires { record.item_num(); })
            rewards.push_back({record.item_type(), record.item_id(), record.item_num()});
        else if constexpr (requires { record.reward_num(); })
            rewards.push_back({record.type(), record.reward_id(), record.reward_num()});
        else if constexpr (requires { record->reward_type; })
            rewards.push_back({record->reward_type, record->item_id, record->number});
        else
            rewards.push_back({record.reward_type, record.item_id, record.number});
    }
    return rewards;
}
