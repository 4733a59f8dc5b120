#pragma once

#include "app/ScreenLayer.h"
#include "reward.pb.h"

// The player picks how many of an item to sell. Only props have a name and a price.
class BagSaleLayer : public ScreenLayer {
public:
    explicit BagSaleLayer(wire::SaleBagItem item_data);  // its number: how many are owned

private:
    void stepWhileHeld(std::string_view button, int step);
    void repeat(double dt);
    void updateSaleNum(int number);
    void sell();

    const wire::SaleBagItem item_data;
    int select_num = 1;
    std::int64_t price = 0;
    double sinceStep = 0;
};
