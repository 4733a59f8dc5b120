#pragma once

#include "app/Furniture/CountDialog.h"

// Takes units of one decoration out of the cart: first those that don't stand on the map, then the latest that do.
class ItemNuberLayer : public CountDialog {
public:
    explicit ItemNuberLayer(int config_id);

private:
    void showCount() override;
    void confirm() override;

    const int config_id;
};
