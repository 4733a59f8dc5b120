#pragma once

#include "app/ScreenLayer.h"

struct AdRow;

// A bid for the next hour's contest: so many copies, with a wording of the player's own.
class AdWordLayer : public ScreenLayer {
public:
    explicit AdWordLayer(const AdRow& advert);

private:
    std::string wording() const;
    void showLength();
    void showHour();
    void updateBuyTimes(int copies);

    const AdRow& advert;
    int buyTimes = 1;
    std::int64_t hour = 0;  // that the bid is for
};
