#pragma once

#include "app/Shared.h"
#include "app/public/ComingSoon.h"

// The purchase screens. Not there yet.
class PayUIlayerModule {
public:
    void checkToShow() { comingSoon("충전"); }
};
inline Shared<PayUIlayerModule> PayUIlayer;
