#pragma once

#include <vector>

#include "app/Bag/BagData.h"
#include "app/ScreenLayer.h"
#include "rules/Reward.h"

// A popup in which the player picks one of the rewards of a crystal box.
class BagBoxGetLayer : public ScreenLayer {
public:
    struct Choice {
        int number_id = 0;  // the choice's id on the server
        Reward reward;
    };
    // `bag` must outlive the popup.
    BagBoxGetLayer(BagData& bag, std::vector<Choice> box_choose_data = {});

private:
    void selectImg(int index);
    void onUse();

    BagData& bag;
    const std::vector<Choice> choices;
    int selected = 0;
};
