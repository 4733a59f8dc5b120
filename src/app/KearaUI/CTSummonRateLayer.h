#pragma once

#include "app/ScreenLayer.h"

// Lists the chances in one recruitment pool: of each quality, and of each pet.
class CTSummonRateLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 99;

    explicit CTSummonRateLayer(int pool_id);
};
