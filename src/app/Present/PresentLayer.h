#pragma once

#include <functional>

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

struct MallRow;

// The gift shop, a page of the gift scene: packs on shelves, a tab for each currency.
class PresentLayer : public engine::Widget {
public:
    // `chosen` is called with each GiftShopTab that opens, including the first.
    PresentLayer(int firstTab, std::function<void(int tab)> chosen);

private:
    void addTabs(int firstTab);
    void checkBoxCallFunc(int tab);
    void updatePresentContent();
    static void showCard(const LayoutMap& card, const MallRow& pack);

    LayoutMap uimap;
    std::function<void(int tab)> chosen;
    int shop_id = 0;
};
