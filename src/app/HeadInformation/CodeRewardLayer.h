#pragma once

#include "app/LayoutMap.h"
#include "engine/scene/Node.h"

// Takes the code of a gift, and shows what it brings.
class CodeRewardLayer : public engine::Node {
public:
    CodeRewardLayer();

private:
    void redeem();

    LayoutMap CodeRewardUI;
};
