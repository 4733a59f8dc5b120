#pragma once

#include <vector>

#include "app/Activity/ActivityPage.h"

struct ActivityPayRow;
namespace engine {
class PageView;
}

// The new player's pack. Payments in the first seven days open its tiers. Each tier has a page.
class ActivityPay : public ActivityPage {
public:
    ActivityPay();

private:
    void addTierPage(const ActivityPayRow& tier);
    void addMilestone(const ActivityPayRow& tier);
    void showStandings();
    void showFirstClaimable();
    void scrollToPageOfIndex(int index);
    void celebrate();

    engine::PageView& pages;
    std::vector<LayoutMap> payCells, milestones;  // in the order of st_activity_pay
};

// Gives the player back, once and as diamonds, what he paid in the public beta.
class ActivityPublicBeta : public ActivityPage {
public:
    ActivityPublicBeta();

private:
    void updateGetButtonState();
};
