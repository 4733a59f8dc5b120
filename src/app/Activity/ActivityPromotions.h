#pragma once

#include "app/Activity/ActivityPage.h"

// Pages that only tell of something and lead there.

class ActivityTimeRecruit : public ActivityPage {
public:
    explicit ActivityTimeRecruit(int active_id);
};

class ActivityMarketDiscount : public ActivityPage {
public:
    explicit ActivityMarketDiscount(int active_id);
    void openUpdate() override;
};
