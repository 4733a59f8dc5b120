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

// Shows what the player has got, one after another.
class RewardTipModule {
public:
    RewardTipModule();

    // With `is_reward_icon` on the frame of items, as in lists of mixed rewards; else each kind on its own.
    RewardConfigData getRewardConfigData(int kind, int item_id, bool is_reward_icon = false) const;

    // In the Korea edition rewards go with the screen that they are from.
    void addToShow(int kind, int item_id, std::int64_t number = 0, engine::Node* parent_node = nullptr);
    void addToShow(const std::vector<Reward>& rewards, engine::Node* parent_node = nullptr);

    // Takes away what is on the screen, and forgets what waits.
    void clean();

    // Full screens for what is new to the player, by Reward_Type: recipes, pets, skins. The next reward waits until the
    // player closes them. One that answers nothing lets the reward fly by as all others do.
    std::map<int, std::function<engine::Ref<engine::Node>(const Reward&)>> reveals;
    // The last reward has gone: what was new is no longer so.
    std::vector<std::function<void()>> whenAllShown;

    // Puts the reward on the screen. Tests put in their own.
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
