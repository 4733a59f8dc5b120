#pragma once

#include <string>
#include <vector>

#include "app/LayoutMap.h"
#include "rules/Reward.h"

// What shops and offers show their goods with. A finger that is held on the frame gets the tip.

// Fills a large item cell, PresentUI/Node_payItem. With `itemFrame` dishes and decorations are framed as items are.
void showGoodsCell(engine::Node& cell, const Reward& goods, bool itemFrame = true);
// What a pack holds, one a line: picture, name, "X 5". Blank lines fill the sheet.
void showGoodsList(engine::Node& view, const std::vector<Reward>& goods);
// A pack that brings a pet shows it in its window, with the pack's `picture` small at its feet.
void showPackHero(const LayoutMap& dialog, engine::Node& picture, const std::vector<Reward>& goods);
// Sets currency, price and caption side by side in the middle of a pack's button.
void centrePrice(engine::Node& button, engine::Node& currency);
// What the daily item of a card adds up to, in PresentUI/Node_goodspurchase02.
void showCardTotal(const LayoutMap& dialog, const Reward& daily, int days);
