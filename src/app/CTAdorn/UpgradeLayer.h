#pragma once

#include <vector>

#include "app/ScreenLayer.h"
#include "app/public/money/Price.h"

class AdornNode;
struct FurnitureLevelRow;
struct FurnitureRow;

// Shows a placed decoration as it is and one level higher, and the button that upgrades it. The ring around the
// decoration opens this screen.
class UpgradeLayer : public ScreenLayer {
public:
    UpgradeLayer();

    // Shows the piece. Floor tiles and wallpaper are upgraded together with all of the same kind and level on the map.
    void updateUpgradeUI(const AdornNode& piece);
    void HideTx();

    // For the tutorial: the layout with its `Button_buy`, and what that button does.
    const LayoutMap& CheckGuide() const { return uimap; }
    void TouchUpLevelForGuide() { upgrade(); }

private:
    void showColumn(const LayoutMap& column, const FurnitureRow& furniture, const FurnitureLevelRow& level) const;
    Price price() const;
    void upgrade();
    bool isMeetLevel() const;
    void sendUpgradeMessage(const std::vector<int>& raised);

    const FurnitureLevelRow *current = nullptr, *next = nullptr;  // equal at the highest level
    std::vector<int> ids;                                         // all pieces to upgrade, the selected one first
};
