#pragma once

#include <functional>

#include "app/ScreenLayer.h"

struct PayRow;

// What the month card or a pack of the Korea edition's purchase screen holds, and the button to buy it.
class PayPropItemLayer : public ScreenLayer {
public:
    PayPropItemLayer(const PayRow& product, std::function<void()> buy);

private:
    void showContents();
    void showLimit();

    const PayRow& product;
    const bool isCard;
};
