#pragma once

#include "app/CTAdorn/EditingScreen.h"
#include "app/CTAdorn/ThemeSetList.h"

enum class Nature;

// The arrange screen: controls around the map. All other touches go to the map. FurnitureLayer, the shop, does the
// saving for this screen.
class CTDressUpLayer : public EditingScreen {
public:
    CTDressUpLayer();

    // ---- these ask the player nothing; the tutorial calls them ----
    void CloseLayer();        // leaves without saving
    void TouchOpenZxLayer();  // opens the shop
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
