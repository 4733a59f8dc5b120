#pragma once

#include "app/ScreenLayer.h"

struct ShopGoods;
struct ShopRow;

// Sells one kind of treat without leading to the shop. The player sets the number with plus and minus.
class PetQuickBuyLayer : public ScreenLayer {
public:
    // `goods` is the treat's row in the toy shop, `slot` what the server has said about it.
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
