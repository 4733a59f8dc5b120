#pragma once

#include "app/DataCenter/ShopData.h"
#include "app/LayoutMap.h"
#include "engine/scene/Node.h"
#include "rules/tables/ShopRows.h"

// The market's stall: ten goods of the chosen shop, which are bought one at a time or drawn anew.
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
    int shopId = 0;  // that is shown
    const int refreshPrice;
};
