#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "app/Way.h"
#include "engine/Object.h"
#include "rules/Reward.h"

namespace engine {
class Node;
}

// How a reward looks.
struct RewardConfigData {
    std::string name, desc;
    std::string iconImg, qualityImg;
};

// Shows the rewards that the player has received, one after another.
class RewardTipModule {
public:
    RewardTipModule();

    // Returns how a reward looks. With `is_reward_icon`, all rewards get the frame of items, as in mixed lists;
    // otherwise dishes and decorations have their own.
    RewardConfigData getRewardConfigData(int kind, int item_id, bool is_reward_icon = false) const;

    // Show rewards, after those that are waiting already. In the Korea edition, they disappear with `parent_node`, the
    // screen that they are from.
    void addToShow(int kind, int item_id, std::int64_t number = 0, engine::Node* parent_node = nullptr);
    void addToShow(const std::vector<Reward>& rewards, engine::Node* parent_node = nullptr);

    // Takes away what is on the screen, and forgets what waits.
    void clean();

    // Functions that make a full screen for a reward that is new to the player, by Reward_Type: recipes, pets, skins.
    // The next reward waits until the player closes that screen. If a function returns null, the reward flies by like
    // all others.
    std::map<int, std::function<engine::Ref<engine::Node>(const Reward&)>> reveals;
    // Called when the last reward has gone: what was new no longer counts as new.
    std::vector<std::function<void()>> whenAllShown;

    // Puts the reward on the screen. Tests replace this function.
    std::function<void(const Reward&, engine::Node* parent_node)> present =
        [this](const Reward& reward, engine::Node* parent_node) { add(reward, parent_node); };

private:
    void add(const Reward& reward, engine::Node* owner);
    void show(const Reward& reward);
    engine::Ref<engine::Node> toast(const Reward& reward) const;
    void checkArray();
    void watch(engine::Node& owner);

    std::deque<Reward> rewards_array;
    bool is_show = false;
    engine::Weak<engine::Node> reward_node, watcher;
};
inline Shared<RewardTipModule> RewardTip;

namespace Ways {
// Offered by every domain that has something to put into `reveals`.
inline constexpr Way<RewardTipModule&> reveals{"reveals"};
}  // namespace Ways
