#pragma once

#include <optional>

#include "app/CTAdorn/UpgradeLayer.h"
#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/LayoutMap.h"
#include "app/MapTile/Spotlight.h"

// The ring of buttons around the selected decoration. A finger on its disc drags the decoration, a tap beside it ends
// the selection. While the decoration is dragged, the ring is hidden.
class CTChangeCircle : public AdornRing {
public:
    CTChangeCircle();
    // Returns the ring on the present map; null if there is none.
    static CTChangeCircle* current();

    void SetAdornCircle(AdornNode& node) override;
    void Clean() override;

    // ---- what the buttons do; the tutorial calls these too ----
    void TouchForRemove();
    void AddOnLastAdorn();  // adds a copy of the piece
    void TouchOneForAll();  // lays the piece on every bare cell
    void TouchForUpLevel();

    enum GuideButton { fillButton = 1, upgradeButton, turnButton, removeButton };
    engine::Widget& getButtonUI(int index = upgradeButton) const;
    UpgradeLayer& CheckGuide() const { return *upgradeui; }
    // Shows the upgrade button if the player owns the piece, and hides it if he doesn't. With `always`, shows it even
    // on a piece that he only tries out: a lesson needs that.
    void showUpgradeButton(bool always = false);

private:
    bool CheckOnNotAdorn();
    void turn();
    void copy();
    void fill();
    void confirm();
    void takeOffMap();
    void updateUpgradeUI();
    void setCirclePos();
    void standRoundPiece();

    bool began(const engine::Touch& touch);
    void tappedOutside();
    bool grabs(engine::Vec2 point) const;
    AdornNode* nextAt(engine::Vec2 point) const;
    void moved(const engine::Touch& touch);
    void pickUp(engine::Vec2 point);
    void drag(engine::Vec2 from, engine::Vec2 to) const;
    void movePiece(engine::Vec2 point) const;
    void ended(const engine::Touch& touch);
    void released(const engine::Touch& touch);
    void putDown();

    LayoutMap uimap;
    engine::Ref<UpgradeLayer> upgradeui;
    engine::Ref<Spotlight> spotlight = engine::make<Spotlight>();

    std::optional<int> finger;  // on the disc or the piece
    engine::Vec2 fromFinger;    // from the finger to the piece: the ring under the finger may be beside the piece
    TilePoint anchor;           // the cell at which the drag began
};
