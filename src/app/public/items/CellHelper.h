#pragma once

#include <cstdint>
#include <string>

#include "app/LayoutMap.h"
#include "app/public/items/RewardTip.h"

// The square that shows an item: its frame, its picture and how many.
namespace CellHelper {

LayoutMap createOneCell();
LayoutMap initWithNode(engine::Node& node);  // a cell that stands in another layout
void innerInit(const LayoutMap& cellmap);

RewardConfigData setCell(const LayoutMap& cellmap, int reward_type, int item_id, std::int64_t number,
                         bool is_reward_icon = false);
// In the strip at the cell's foot. Without a count there is no strip, and the picture has the cell to itself.
void showCount(const LayoutMap& cellmap, const std::string& count);
// Ingredients and head icons are lent: their number is seconds, or -1 for ever.
std::string getItemNumber(int item_type, std::int64_t item_number);
// A count, as against a price: only Japan sets its digits apart by threes.
std::string digitsOf(std::int64_t count);

// Cells of the recipe book and of the gift shop.
void setMenuItemCellData(const LayoutMap& item_cell, int item_type, int item_id, std::int64_t item_number);
void setPersentItemCellData(const LayoutMap& item_cell, int item_type, int item_id, std::int64_t item_number);

}  // namespace CellHelper
