#pragma once

#include "app/Shared.h"

// Goods of the shops. So far only the market's red dot is there.
class ShopDataModule {
public:
    bool marketRedPoint = false;

    // The market has new goods.
    void updateDay() { marketRedPoint = true; }
};
inline Shared<ShopDataModule> ShopData;
