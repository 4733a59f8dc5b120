#include "app/Present/GiftRewardLayer.h"

#include <algorithm>

#include "app/Define.h"
#include "app/public/GoodsCells.h"
#include "app/public/RewardTip.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr int cellsInARow = 5, effectTag = 877;
constexpr double cellStep = 184, rowStep = 182, loneRowScale = 1.4;

bool isSpecial(const Reward& reward) { return reward.reward_type == RW_MENU || isLentForEver(reward); }

}  // namespace

GiftRewardLayer::GiftRewardLayer(const std::vector<Reward>& rewards) {
    loadCentered("PresentUI/Node_presentOpen");
    closesOn("Image_buy3", backKey, atOnce);
    onTap([this] { dismiss(); });
    showGoodsCells(uimap, rewards, false);

    // Each row stands in the middle, and one that is alone is larger.
    const int count = std::min<int>(static_cast<int>(rewards.size()), MaxPropReward);
    const bool lone = count <= cellsInARow;
    for (int i = 0; i < count; ++i) {
        const Reward& reward = rewards[static_cast<std::size_t>(i)];
        Node& cell = uimap["FileNode_item" + std::to_string(i + 1)];
        const int inItsRow = std::min(count - i / cellsInARow * cellsInARow, cellsInARow);
        cell.setPosition(cell.position() + Vec2{(cellsInARow - inItsRow) * cellStep / 2, lone ? -rowStep / 2 : 0});
        if (lone) cell.setScale(loneRowScale);
        cell.child(effectTag)->setVisible(isSpecial(reward));
    }
    // A new recipe is revealed over the panel, so not before that stands.
    after(0, [this, rewards] {
        for (const Reward& reward : rewards) {
            if (reward.reward_type == RW_MENU) RewardTip->addToShow(RW_MENU, reward.item_id, reward.number, this);
        }
    });
}
