#include "app/public/items/RewardCells.h"

#include "app/QVutil.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {
constexpr std::string_view rowName = "Node_rewardRow";
constexpr double cellWidth = 81;
}  // namespace

void showReward(Node& cell, const Reward& reward, bool itemFrame) {
    const LayoutMap map = CellHelper::initWithNode(cell);
    CellHelper::setCell(map, reward.reward_type, reward.item_id, reward.number, itemFrame);
    map["Text_num_M"].setVisible(reward.number != 0);
    if (reward.number == 0) CellHelper::showCount(map, "");
    map.image("Image_itemIcon").setSwallow(false);  // the frame answers, also where the icon covers it
    TipNodeHelper->registItemTip(map.image("Image_quality"),
                                 {.tipType = reward.reward_type, .item_id = reward.item_id, .nums = reward.number});
}

void showPrize(Node& cell, const Reward& prize) {
    showReward(cell, prize);
    if (!isLent(prize.reward_type)) CellHelper::showCount(QVutil->createMap(cell), std::to_string(prize.number));
}

void showRewards(Node& place, const std::vector<Reward>& rewards, const RewardRowShape& shape) {
    if (Node* former = place.child(rowName)) former->removeFromParent();
    const double step = cellWidth * shape.scale + shape.gap;
    const double width = step * static_cast<double>(rewards.size()) - shape.gap;
    const auto row = make<Node>();
    row->setName(std::string(rowName));
    if (shape.widest > 0 && width > shape.widest) row->setScale(shape.widest / width);
    place.addChild(row);

    double x = (cellWidth * shape.scale - (shape.centered ? width : 0)) / 2;
    for (const Reward& reward : rewards) {
        const Ref<Node> cell = CellHelper::createOneCell().root;
        showReward(*cell, reward);
        cell->setScale(shape.scale);
        cell->setPosition(x, 0);
        row->addChild(cell);
        x += step;
    }
}
