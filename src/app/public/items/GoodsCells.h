#pragma once

#include <string>
#include <vector>

#include "app/LayoutMap.h"
#include "rules/Reward.h"

// Functions by which shops and offers show their goods. Holding a finger on the frame shows the item's tip.

// Fills a large item cell, PresentUI/Node_payItem. With `itemFrame`, dishes and decorations get the frame of other
// items.
void showGoodsCell(engine::Node& cell, const Reward& goods, bool itemFrame = true);
// Lists what a pack contains, one item per line: picture, name, "X 5". Blank lines fill the sheet.
void showGoodsList(engine::Node& view, const std::vector<Reward>& goods);
// If the pack contains a pet, shows the pet in the dialog's window, with the pack's `picture` small at its feet.
void showPackHero(const LayoutMap& dialog, engine::Node& picture, const std::vector<Reward>& goods);
// Sets currency, price and caption side by side in the middle of a pack's button.
void centrePrice(engine::Node& button, engine::Node& currency);
// Shows what the daily item of a card adds up to, in PresentUI/Node_goodspurchase02.
void showCardTotal(const LayoutMap& dialog, const Reward& daily, int days);
