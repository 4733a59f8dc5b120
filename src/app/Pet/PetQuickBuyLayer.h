#pragma once

#include "app/ScreenLayer.h"

struct ShopGoods;
struct ShopRow;

// Sells one kind of treat on the spot, as many as the player counts up.
class PetQuickBuyLayer : public ScreenLayer {
public:
    // The row of the toy shop, and what the server has said of it.
    PetQuickBuyLayer(const ShopRow& goods, const ShopGoods& slot);

    void more(int step);  // what the plus button does

private:
    void initQuickBuyUI();
    void bindCounter(std::string_view button, void (PetQuickBuyLayer::*change)(int step));
    void fewer(int step);
    void updateBuyNums(int count);
    void buy() const;

    const ShopRow& quickbuyData;
    const int index, allowance;
    int buyNums = 0;
    bool toldOfShortage = false;  // during this press
};
