#pragma once

#include <vector>

#include "app/Activity/ActivityPage.h"

struct ActivityPayRow;
namespace engine {
class PageView;
}

// The new player's pack: what is paid in the first seven days opens its tiers, one on each page.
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

// What was paid in the public beta comes back as diamonds, once.
class ActivityPublicBeta : public ActivityPage {
public:
    ActivityPublicBeta();

private:
    void updateGetButtonState();
};
