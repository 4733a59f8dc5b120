#pragma once

#include <optional>

#include "app/CTAdorn/UpgradeLayer.h"
#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/LayoutMap.h"
#include "app/MapTile/Spotlight.h"

// The ring: the buttons below the selected decoration. A finger near its middle drags the decoration, one beside it
// ends the selection. It is a child of the map, but keeps its size on the screen and never leaves it.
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
    void confirm();
    void takeOffMap();
    void updateUpgradeUI();

    void setCirclePos();
    void spreadButtons();
    engine::Vec2 centreOfPiece() const;
    double depthOfPiece() const;
    // Answers how far from its piece that has taken it, on the screen.
    engine::Vec2 keepInSight();
    double lowestBar() const;
    engine::Vec2 placeOfBar(engine::Vec2 ahead) const;
    void follow(double dt);

    bool began(const engine::Touch& touch);
    void tappedOutside();
    bool grabs(engine::Vec2 point) const;
    AdornNode* nextAt(engine::Vec2 point) const;
    void moved(const engine::Touch& touch);
    void ended(const engine::Touch& touch);

    LayoutMap uimap;
    engine::Ref<UpgradeLayer> upgradeui;
    engine::Ref<Spotlight> spotlight = engine::make<Spotlight>();
    engine::Weak<AdornNode> piece;
    std::optional<int> finger;  // on the disc
};
