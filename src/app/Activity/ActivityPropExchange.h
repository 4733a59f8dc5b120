#pragma once

#include "app/Activity/ActivityPage.h"

// Exchanges two items for a reward. Each exchange can be made a limited number of times.
class ActivityPropExchange : public ActivityPage {
public:
    explicit ActivityPropExchange(int active_id);

private:
    void showRows();
    void celebrate();
};
