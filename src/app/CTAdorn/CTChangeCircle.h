#pragma once

#include <optional>

#include "app/CTAdorn/UpgradeLayer.h"
#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/LayoutMap.h"
#include "app/MapTile/Spotlight.h"

// The ring round the selected decoration. A finger on its disc drags the decoration, one beside it ends the selection.
// While the decoration is in the hand, the ring is hidden.
class CTChangeCircle : public AdornRing {
public:
    CTChangeCircle();
    // The ring of the map that stands, if any.
    static CTChangeCircle* current();

    void SetAdornCircle(AdornNode& node) override;
    void Clean() override;

    // ---- what the buttons do; the tutorial does it too ----
    void TouchForRemove();
    void AddOnLastAdorn();  // a copy
    void TouchOneForAll();  // on every bare cell
    void TouchForUpLevel();

    enum GuideButton { fillButton = 1, upgradeButton, turnButton, removeButton };
    engine::Widget& getButtonUI(int index = upgradeButton) const;
    UpgradeLayer& CheckGuide() const { return *upgradeui; }
    // It is for what one owns; a lesson shows it on a piece that is only tried.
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

    std::optional<int> finger;  // on the disc
    engine::Vec2 fromFinger;    // to the piece: its ring, and so the finger, may be beside it
    TilePoint anchor;           // the cell at which it was taken
};
