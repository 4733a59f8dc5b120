#pragma once

#include <set>

#include "app/Mission/BaseMissionLayer.h"

// The list of the mission screen, which also knows achievements: a bar for each series, which a tap opens and closes.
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
