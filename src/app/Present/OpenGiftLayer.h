#pragma once

#include "app/ScreenLayer.h"
#include "rules/Reward.h"

// Offers to open one gift of a kind, or up to ten at once. `gift.number` is how many the player has.
class OpenGiftLayer : public ScreenLayer {
public:
    explicit OpenGiftLayer(const Reward& gift);

private:
    void use(int prop_id, int count);
};
