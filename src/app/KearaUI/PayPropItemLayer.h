#pragma once

#include <functional>

#include "app/ScreenLayer.h"

struct PayRow;

// Shows what the month card or a pack contains, with the button to buy it. For the Korea edition's purchase screen.
class PayPropItemLayer : public ScreenLayer {
public:
    PayPropItemLayer(const PayRow& product, std::function<void()> buy);

private:
    void showContents();
    void showLimit();

    const PayRow& product;
    const bool isCard;
};
