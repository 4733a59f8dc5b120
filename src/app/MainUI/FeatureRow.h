#pragma once

#include <optional>

#include "app/LayoutMap.h"

// The row of buttons for the game's features, along the lower edge. It slides away for a free view of the restaurant,
// and turns over to show buttons that are needed less often.
class FeatureRow {
public:
    explicit FeatureRow(const LayoutMap& map);

    bool isOut() const;  // false also while a ring of buttons on the map hides it
    void slide(bool out);
    // Returns the row's place on the screen; nothing while the row is hidden.
    std::optional<engine::Vec2> position() const;

private:
    void turnTo(bool back);

    LayoutMap map;
    bool out = true, turned = false;
};
