#pragma once

#include <vector>

#include "app/Furniture/CountDialog.h"

struct FurnitureRow;

// Sells stored copies of one decoration at one level, for gold.
class SellLayer : public CountDialog {
public:
    SellLayer(const FurnitureRow& furniture, int level, int maxNums);
    static std::vector<int> idsToSell(int config_id, int level);

private:
    void showCount() override;
    void confirm() override;
    void saleAdorn();

    const FurnitureRow& furniture;
    const int level;
    int offered = 0;  // number of copies in the sale that the server hasn't answered yet
};
