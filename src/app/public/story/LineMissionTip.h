#pragma once

#include <deque>

#include "engine/scene/Node.h"

// Banners that cross the screen with a new side mission, one after another.
class LineMissionTip {
public:
    ~LineMissionTip();
    void addToShow(int mission_id);

private:
    void showNext();

    std::deque<int> limeMissionIds;
    engine::Weak<engine::Node> banner;
};
