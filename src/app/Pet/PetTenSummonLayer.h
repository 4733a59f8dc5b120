#pragma once

#include "app/ScreenLayer.h"

// All that the last recruitment has brought, side by side: a card for each pet, in the skin that came with it.
class PetTenSummonLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 999;

    PetTenSummonLayer();
};
