#pragma once

#include <vector>

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"
#include "rules/Reward.h"

// The warehouse, a page of the gift scene: the boxes and books that wait to be opened.
class WareHouseLayer : public engine::Widget {
public:
    WareHouseLayer();

private:
    void updateWareHouseContent();

    LayoutMap uimap;
    std::vector<Reward> gifts;
};
