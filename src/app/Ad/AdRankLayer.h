#pragma once

#include "app/ScreenLayer.h"

struct AdRow;

// The hourly contest: on one tab who has bid how much, on the other what each rank earns.
class AdRankLayer : public ScreenLayer {
public:
    enum Tab { RANK_TYPE = 1, AD_TYPE };

    explicit AdRankLayer(const AdRow& advert, Tab first = RANK_TYPE);
};
