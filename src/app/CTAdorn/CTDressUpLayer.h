#pragma once

#include "app/CTAdorn/EditingScreen.h"
#include "app/CTAdorn/ThemeSetList.h"

enum class Nature;

// The arrange screen: controls round the map, which takes all other touches. The furniture shop saves for it.
class CTDressUpLayer : public EditingScreen {
public:
    CTDressUpLayer();

    // ---- without a question, as the tutorial does it ----
    void CloseLayer();        // gives the editing up
    void TouchOpenZxLayer();  // over to the shop
    void CheckGuide();        // saves

private:
    void giveUp() override { CloseLayer(); }
    void bindClearing(std::string_view plate, const std::string& question, std::function<void()> clear);
    void toggleFrontWalls();
    void toggleNumbers(Nature kind, bool& shown);
    void showToggles() const;
    void UpdataDressUpLayer();

    ThemeSetList themeSets;
};
