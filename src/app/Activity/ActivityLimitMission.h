#pragma once

#include "app/Activity/ActivityPage.h"

// The limited missions, each with the time that its activity gives it.
class ActivityLimitMission : public ActivityPage {
public:
    // The hub goes when a mission leads to something of the main screen.
    ActivityLimitMission(int active_id, engine::Node& hub);

private:
    void askAtNextStart();
};
