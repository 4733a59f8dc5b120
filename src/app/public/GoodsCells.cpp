#include "app/public/GoodsCells.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/public/CellHelper.h"
#include "app/public/TextFit.h"
#include "app/public/TipNodeHelper.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size tileSize{140, 160};
constexpr double widestName = 122, widestNumber = 96;

void showTile(const LayoutMap& tile, const Reward& goods) {
    showGoodsCell(*tile.root, goods, false);
    fitWidth(tile.text("Text_name_M"), widestName);
    if (isLent(goods.reward_type)) return;  // these show their days
    tile.text("Text_num_M").setText("X" + QVutil->countText(goods.number));
    fitWidth(tile.text("Text_num_M"), widestNumber);
}

}  // namespace

void showGoodsCell(Node& cell, const Reward& goods, bool itemFrame) {
    const LayoutMap map = QVutil->createMap(cell);
    const RewardConfigData look = CellHelper::setCell(map, goods.reward_type, goods.item_id, goods.number, itemFrame);
    if (map.find("Text_name_M")) map.text("Text_name_M").setText(look.name);
    TipNodeHelper->registItemTip(map.image("Image_quality"),
                                 {.tipType = goods.reward_type, .item_id = goods.item_id, .nums = goods.number});
}

void showGoodsCells(const LayoutMap& layout, const std::vector<Reward>& goods, bool itemFrame) {
    fillSlots(layout, "FileNode_item", goods,
              [itemFrame](const LayoutMap& cell, const Reward& one) { showGoodsCell(*cell.root, one, itemFrame); });
}

void showGoodsList(Node& view, const std::vector<Reward>& goods) {
    const double spare = view.size().width - tileSize.width * static_cast<double>(goods.size());
    fillList(view, "PresentUI/Node_goodsItem", goods, showTile, {.cell = tileSize, .margin = std::max(0.0, spare / 2)});
}
