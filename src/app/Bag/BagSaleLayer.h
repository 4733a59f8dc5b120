#pragma once

#include "app/ScreenLayer.h"
#include "reward.pb.h"

// A popup in which the player picks how many of an item to sell. It shows a name and a price only for props.
class BagSaleLayer : public ScreenLayer {
public:
    explicit BagSaleLayer(wire::SaleBagItem item_data);  // `number` is how many the player owns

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
