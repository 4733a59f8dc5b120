#pragma once

#include "app/ScreenLayer.h"
#include "rules/Reward.h"

// Offers to open one of a gift, or up to ten. The gift's number is how many the player has.
class OpenGiftLayer : public ScreenLayer {
public:
    explicit OpenGiftLayer(const Reward& gift);

private:
    void use(int prop_id, int count);
};
