#pragma once

#include "app/ScreenLayer.h"

// The bonus for a first purchase as a popup: it leads to the diamonds, and is claimed afterwards.
class FirstPayUIlayer : public ScreenLayer {
public:
    FirstPayUIlayer();

    void dismiss() override;

private:
    void showRewards();
    void showButtons();
};
