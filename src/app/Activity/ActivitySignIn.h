#pragma once

#include "app/Activity/ActivityPage.h"

// In the Korea edition, the player collects the daily sign-in rewards on these pages. The sheets on them send their own
// requests.

class ActivityEveryDaySign : public ActivityPage {
public:
    ActivityEveryDaySign();
};

class ActivitySevenDaySign : public ActivityPage {
public:
    ActivitySevenDaySign();
};
