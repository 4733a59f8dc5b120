#pragma once

#include <vector>

#include "app/Bag/BagData.h"
#include "app/ScreenLayer.h"
#include "rules/Reward.h"

// The player picks one of the rewards of a crystal box.
class BagBoxGetLayer : public ScreenLayer {
public:
    struct Choice {
        int number_id = 0;  // by which the server knows it
        Reward reward;
    };
    // The bag outlives the popup.
    BagBoxGetLayer(BagData& bag, std::vector<Choice> box_choose_data = {});

private:
    void selectImg(int index);
    void onUse();

    BagData& bag;
    const std::vector<Choice> choices;
    int selected = 0;
};
