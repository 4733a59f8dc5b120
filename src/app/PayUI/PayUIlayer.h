#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// The purchase screens. Not there yet.
class PayUIlayerModule {
public:
    void checkToShow() { notThereYet("buying diamonds"); }
};
inline Shared<PayUIlayerModule> PayUIlayer;
