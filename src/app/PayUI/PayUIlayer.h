#pragma once

#include "app/Shared.h"
#include "app/Ways.h"

// The purchase screens. Not there yet.
class PayUIlayerModule {
public:
    void checkToShow() { Ways::diamondShop(); }
};
inline Shared<PayUIlayerModule> PayUIlayer;
