#pragma once

#include "app/ScreenLayer.h"

// The chances of one recruitment pool: of each quality, and of everybody in it.
class CTSummonRateLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 99;

    explicit CTSummonRateLayer(int pool_id);
};
