#pragma once

#include "app/Activity/ActivityPage.h"

// The Korea edition signs in among its activities. Both sheets see to their own requests.

class ActivityEveryDaySign : public ActivityPage {
public:
    ActivityEveryDaySign();
};

class ActivitySevenDaySign : public ActivityPage {
public:
    ActivitySevenDaySign();
};
