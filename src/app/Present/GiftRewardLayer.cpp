#include "app/Present/GiftRewardLayer.h"

#include <algorithm>

#include "app/Define.h"
#include "app/public/GoodsCells.h"
#include "app/public/RewardTip.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr int cellsInARow = 5, effectTag = 877;
constexpr double cellStep = 160, rowStep = 164;

bool isSpecial(const Reward& reward) {
    const bool timed = reward.reward_type == RW_MATERIALS || reward.reward_type == RW_ICON;
    return reward.reward_type == RW_MENU || (timed && reward.number == -1);
}

}  // namespace

GiftRewardLayer::GiftRewardLayer(const std::vector<Reward>& rewards) {
    loadCentered("PresentUI/Node_presentOpen");
    closesOn("Image_buy3", backKey, atOnce);
    onTap([this] { dismiss(); });
    showGoodsCells(uimap, rewards, false);

    // A few things stand in the middle.
    const int count = std::min<int>(static_cast<int>(rewards.size()), MaxPropReward);
    const Vec2 shift = count > cellsInARow ? Vec2{} : Vec2{(cellsInARow - count) * cellStep / 2, -rowStep / 2};
    for (int i = 0; i < count; ++i) {
        const Reward& reward = rewards[static_cast<std::size_t>(i)];
        Node& cell = uimap["FileNode_item" + std::to_string(i + 1)];
        cell.setPosition(cell.position() + shift);
        cell.child(effectTag)->setVisible(isSpecial(reward));
    }
    // A new recipe is revealed over the panel, so not before that stands.
    after(0, [this, rewards] {
        for (const Reward& reward : rewards) {
            if (reward.reward_type == RW_MENU) RewardTip->addToShow(RW_MENU, reward.item_id, reward.number, this);
        }
    });
}
