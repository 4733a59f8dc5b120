#pragma once

#include "app/ScreenLayer.h"

struct AdRow;

// Takes a bid for the next hour's contest: the number of copies, and the player's own wording of the advert.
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
    std::int64_t hour = 0;  // the hour that the bid is for
};
