#include "app/Present/GiftRewardLayer.h"

#include <algorithm>

#include "app/Define.h"
#include "app/QVutil.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr int cellsInARow = 5, effectTag = 877;
constexpr double cellStep = 188, rowStep = 206, middleY = -92, loneRowScale = 1.22, widestName = 140;
constexpr double quickTap = 0.25;  // a finger that rests longer reads what a card is

bool isSpecial(const Reward& reward) { return reward.reward_type == RW_MENU || isLentForEver(reward); }

}  // namespace

GiftRewardLayer::GiftRewardLayer(const std::vector<Reward>& rewards) {
    loadCentered("PresentUI/Node_presentOpen");
    closesOn("Image_buy3", backKey, atOnce);
    onTouch([this, since = 0.0](const TouchEvent& event) mutable {
        const double now = Loop::current()->time();
        if (event.name == TouchEvent::began) since = now;
        if (event.name == TouchEvent::ended && now - since < quickTap) dismiss();
    });
    showGoodsCells(uimap, rewards, false);

    // Two rows are about equally long and stand in the middle; one that is alone is larger.
    const int count = std::min<int>(static_cast<int>(rewards.size()), MaxPropReward);
    const bool lone = count <= cellsInARow;
    const int above = lone ? count : (count + 1) / 2;
    const double scale = lone ? loneRowScale : 1;
    for (int i = 0; i < count; ++i) {
        const Reward& reward = rewards[static_cast<std::size_t>(i)];
        Node& cell = uimap["FileNode_item" + std::to_string(i + 1)];
        const double aside = i < above ? i - (above - 1) / 2.0 : i - above - (count - above - 1) / 2.0;
        cell.setPosition(aside * cellStep * scale, middleY + (lone ? 0 : i < above ? rowStep : -rowStep) / 2);
        cell.setScale(scale);
        fitWidth(QVutil->createMap(cell).text("Text_name_M"), widestName);
        QVutil->createMap(cell).image("Image_quality").setSwallow(false);
        cell.child(effectTag)->setVisible(isSpecial(reward));
    }
    // A new recipe is revealed over the panel, so not before that stands.
    after(0, [this, rewards] {
        for (const Reward& reward : rewards) {
            if (reward.reward_type == RW_MENU) RewardTip->addToShow(RW_MENU, reward.item_id, reward.number, this);
        }
    });
}
