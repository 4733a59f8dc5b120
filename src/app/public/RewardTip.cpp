#include "app/public/RewardTip.h"

#include "engine/Log.h"

void RewardTipModule::notThereYet(const Reward& reward) {
    engine::log("reward messages are not there yet, so nobody sees {} of item {} ({})", reward.number, reward.item_id,
                reward.kind);
}
