#pragma once

#include "app/Furniture/CountDialog.h"

struct FurnitureRow;

// Sells stored copies of one decoration at one level, for gold.
class SellLayer : public CountDialog {
public:
    SellLayer(const FurnitureRow& furniture, int level, int maxNums);

private:
    void showCount() override;
    void confirm() override;
    void saleAdorn();

    const FurnitureRow& furniture;
    const int level;
    int offered = 0;  // copies of the sale that waits for its answer
};
