#include "app/public/GoodsCells.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/public/CellHelper.h"
#include "app/public/TextFit.h"
#include "app/public/TipNodeHelper.h"
#include "app/texts/ShopTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size tileSize{166, 162};
constexpr double widestName = 140, widestNumber = 130, widestTotal = 410, largestTile = 1.45;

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
    const Size room = view.size();
    const int count = std::max<int>(1, static_cast<int>(goods.size()));
    const int fitting = std::max(1, static_cast<int>(room.width / tileSize.width));
    const int lines = (count + fitting - 1) / fitting, across = (count + lines - 1) / lines;
    const double scale = std::clamp(
        std::min(room.width / (across * tileSize.width), room.height / (lines * tileSize.height)), 1.0, largestTile);
    const Size cell{tileSize.width * scale, tileSize.height * scale};
    const auto show = [=](const LayoutMap& tile, const Reward& item, int index) {
        showTile(tile, item);
        const int missing = index / across == lines - 1 ? lines * across - count : 0;
        tile.root->setPosition(tile.root->position() + Vec2{missing * cell.width / 2, 0});
    };
    fillGrid(view, "PresentUI/Node_goodsItem", goods, show,
             {.cell = cell,
              .margin = std::max(0.0, (room.height - lines * cell.height) / 2),
              .across = across,
              .scale = scale});
}

void showCardTotal(const LayoutMap& dialog, const Reward& daily, int days) {
    dialog.image("Image_total").load(RewardTip->getRewardConfigData(daily.reward_type, daily.item_id).iconImg);
    Label& total = dialog.text("Text_total");
    total.setText(Language->persentui.card_total(days, QVutil->getNumString(daily.number * days)));
    fitWidth(total, widestTotal);
}
