#pragma once

#include "app/ScreenLayer.h"

// The bonus for a first purchase, as a popup. Its button leads to the diamond shop or, after the purchase, claims the
// bonus.
class FirstPayUIlayer : public ScreenLayer {
public:
    FirstPayUIlayer();

    void dismiss() override;

private:
    void showRewards();
    void showButtons();
};
