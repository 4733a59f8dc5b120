#include "app/Present/GiftRewardLayer.h"

#include "app/QvWidget/Slots.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr int cellsInARow = 5, effectTag = 877;
constexpr double widestName = 140, halfStep = 94;
constexpr double loneRow = -92, fewLarger = 1.3;
constexpr int few = 3;

bool isSpecial(const Reward& reward) { return reward.reward_type == RW_MENU || isLentForEver(reward); }

}  // namespace

GiftRewardLayer::GiftRewardLayer(const std::vector<Reward>& rewards) {
    loadCentered("PresentUI/Node_presentOpen");
    closesOn("Image_buy3", backKey, tapAnywhere, atOnce);
    const int count = static_cast<int>(std::ssize(rewards)), first = std::min(count, cellsInARow);
    Node &upper = uimap["Node_row1"], &lower = uimap["Node_row2"];
    if (count == first) {
        upper.setPosition(0, loneRow);
        if (count <= few) upper.setScale(fewLarger);
    }
    upper.setPosition((cellsInARow - first) * halfStep * upper.scale().x, upper.position().y);
    lower.setPosition((cellsInARow - (count - first)) * halfStep, lower.position().y);
    fillSlots(uimap, "FileNode_item", rewards, [](const LayoutMap& cell, const Reward& reward) {
        showGoodsCell(*cell.root, reward, false);
        if (!isLent(reward.reward_type)) CellHelper::showCount(cell, std::to_string(reward.number));  // without commas
        fitWidth(cell.text("Text_name_M"), widestName);
        cell.root->child(effectTag)->setVisible(isSpecial(reward));
    });
    // A new recipe is revealed on top of this panel, so the panel has to open first.
    after(0, [this, rewards] {
        for (const Reward& reward : rewards) {
            if (reward.reward_type == RW_MENU) RewardTip->addToShow(RW_MENU, reward.item_id, reward.number, this);
        }
    });
}
