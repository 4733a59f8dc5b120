#pragma once

#include "app/Activity/ActivityPage.h"

// Two items for a reward, so many times each.
class ActivityPropExchange : public ActivityPage {
public:
    explicit ActivityPropExchange(int active_id);

private:
    void showRows();
    void celebrate();
};
