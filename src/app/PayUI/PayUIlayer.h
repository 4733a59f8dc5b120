#pragma once

#include "app/Shared.h"
#include "app/Ways.h"
#include "app/public/ImageAlert.h"

// The purchase screens. Not there yet.
class PayUIlayerModule {
public:
    void checkToShow() { Ways::diamondShop(); }
    // Diamonds are short: asks whether to buy some.
    void showCheck() {
        ImageAlert::show(ImageAlert::Type_Diamond, [this](bool yes) {
            if (yes) checkToShow();
        });
    }
};
inline Shared<PayUIlayerModule> PayUIlayer;
