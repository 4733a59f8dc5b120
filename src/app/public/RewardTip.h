#pragma once

#include <cstdint>
#include <functional>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Shows what the player has got, one after another.
class RewardTipModule {
public:
    struct Reward {
        int kind;  // a Reward_Type
        int item_id;
        std::int64_t number;
        friend bool operator==(const Reward&, const Reward&) = default;
    };

    void addToShow(int kind, int item_id, std::int64_t number) { present({kind, item_id, number}); }

    // Puts the reward on the screen.
    std::function<void(const Reward&)> present = [](const auto&) { notThereYet("messages about rewards"); };
};
inline Shared<RewardTipModule> RewardTip;
