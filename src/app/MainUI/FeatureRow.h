#pragma once

#include <optional>

#include "app/LayoutMap.h"

// The row of features along the lower edge. It slides away for a free view of the restaurant, and turns over to show
// what is needed less often.
class FeatureRow {
public:
    explicit FeatureRow(const LayoutMap& map);

    bool isOut() const;  // and seen: it may have made way for a ring
    void slide(bool out);
    // Where it stands, while it is out.
    std::optional<engine::Vec2> position() const;

private:
    void turnTo(bool back);

    LayoutMap map;
    bool out = true, turned = false;
};
