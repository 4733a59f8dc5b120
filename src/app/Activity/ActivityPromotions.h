#pragma once

#include "app/Activity/ActivityPage.h"

// Pages that only announce something, with a button that leads to it.

class ActivityTimeRecruit : public ActivityPage {
public:
    explicit ActivityTimeRecruit(int active_id);
};

class ActivityMarketDiscount : public ActivityPage {
public:
    explicit ActivityMarketDiscount(int active_id);
    void openUpdate() override;
};
