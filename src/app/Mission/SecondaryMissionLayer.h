#pragma once

#include <set>

#include "app/Mission/BaseMissionLayer.h"

// The list of the mission screen. It also shows achievements: each series has a bar, and a tap on the bar opens or
// closes the series.
class SecondaryMissionLayer : public BaseMissionLayer {
public:
    using BaseMissionLayer::BaseMissionLayer;

private:
    std::vector<Row> rowsToShow() const override;
    void fillRows() override;
    double closedHeight() const;
    void setHeader(const LayoutMap& header, int group_id);

    std::set<int> openGroups;
};
