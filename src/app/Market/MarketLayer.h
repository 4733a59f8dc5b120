#pragma once

#include "app/DataCenter/ShopData.h"
#include "app/LayoutMap.h"
#include "engine/scene/Node.h"
#include "rules/tables/ShopRows.h"

// The market's stall: ten goods of the chosen shop. The player buys them one at a time, or pays for a new selection.
class MarketLayer : public engine::Node {
public:
    explicit MarketLayer(engine::Size screen);

private:
    void addKeeper();
    void makeTabs();
    void showShop();
    void setMapNodeData(const LayoutMap& cell, const ShopGoods& goods);

    void onBuyClick(const ShopGoods& goods);
    void marketBuySuccess();
    void onRefreshClick();

    LayoutMap uimap;
    int shopId = 0;  // the shop whose goods are shown
    const int refreshPrice;
};
