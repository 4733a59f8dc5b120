#pragma once

#include <deque>
#include <map>
#include <set>
#include <vector>

#include "app/Activity/ActivityPage.h"
#include "app/DataCenter/DyActivity.h"
#include "app/QvWidget/ImageCheckBox.h"
#include "app/public/dialogs/WaitingLayer.h"

// The hub: a tab for every activity on offer, and the page of the chosen one. It follows the server's list while open.
class ActivityLayer : public ScreenLayer {
public:
    // Opens at a tab of this type, or at the first tab if there is none.
    explicit ActivityLayer(int active_type = 0);

private:
    using ActiveData = DyActivityModule::ActiveData;
    struct Tab {
        ActiveData active;
        engine::Weak<engine::Node> redPoint;
        engine::Weak<ActivityPage> page;  // null until it is first shown
    };

    void fetchStaleFiles();
    void fetchNext();

    void buildTabs();
    void takeOffered();
    void placeTabs();
    void rebuildAtNextStart();
    int positionOfChosen() const;
    void showRedPoints();
    void chooseType(int active_type);
    // Shows the page of the tab at this position, and scrolls to the tab.
    void select(int position);

    void showPage(Tab& tab);

    WaitingLayerModule waiting;
    std::deque<ActiveData> queue;  // activities whose files are to be fetched; the first is under way
    std::set<int> failed;
    std::vector<Tab> tabs;
    ImageCheckBoxModule::GroupRef group;
    ActiveData chosen;
};
