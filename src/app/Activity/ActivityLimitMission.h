#pragma once

#include "app/Activity/ActivityPage.h"

// Shows the missions with a time limit. The activity can set the time of each.
class ActivityLimitMission : public ActivityPage {
public:
    // `hub` closes when a mission leads to something on the main screen.
    ActivityLimitMission(int active_id, engine::Node& hub);

private:
    void askAtNextStart();
};
