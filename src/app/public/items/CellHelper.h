#pragma once

#include <cstdint>
#include <string>

#include "app/LayoutMap.h"
#include "app/public/items/RewardTip.h"

// The square that shows an item: its frame, its picture and how many.
namespace CellHelper {

LayoutMap createOneCell();
LayoutMap initWithNode(engine::Node& node);  // for a cell inside another layout
void innerInit(const LayoutMap& cellmap);

RewardConfigData setCell(const LayoutMap& cellmap, int reward_type, int item_id, std::int64_t number,
                         bool is_reward_icon = false);
// Shows the count in the strip at the cell's lower edge. Without a count there is no strip, and the picture has the
// cell to itself.
void showCount(const LayoutMap& cellmap, const std::string& count);
// Returns the number as text. Ingredients and head icons are lent: their number is in seconds, or -1 for ever.
std::string getItemNumber(int item_type, std::int64_t item_number);
// Returns a count as text. Unlike prices, counts have commas only in the Japan edition, as in "1,234".
std::string digitsOf(std::int64_t count);

// Fill the item cells of the recipe book, and of the gift shop.
void setMenuItemCellData(const LayoutMap& item_cell, int item_type, int item_id, std::int64_t item_number);
void setPersentItemCellData(const LayoutMap& item_cell, int item_type, int item_id, std::int64_t item_number);

}  // namespace CellHelper
