#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/Menu/DevelopmentSelection.h"
#include "app/Menu/QualityPicker.h"
#include "app/ScreenLayer.h"

// The kitchen: the player chooses qualities and seasonings for a recipe he owns, and cooks. Nothing is spent here; that
// happens when the dish is saved.
class MenuProduceLayer : public ScreenLayer {
public:
    explicit MenuProduceLayer(int menu_id);

    void cook();

    // For the tutorial. The cells of the seasoning list count from 1; 0 is none.
    int setGuideCell(int material_id);  // scrolls to the cell of this seasoning, and returns its number
    LayoutMap getGuidezuoliaoCell(int index) const;
    void setGuideSelect(int index);
    SeasoningPicker* relishPicker() const { return relishNode.get(); }  // null unless it is open
    void CloseLayer() { removeFromParent(); }
    engine::Weak<engine::Node> helpBtn;

private:
    static constexpr int slotCount = 4;  // of each board
    struct Seasoning {
        recipes::Material choice;  // its amount is 0 at first
        int bestQuality;           // in stock when the screen opened
    };

    void place();
    void addEditionParts();
    void showHints();

    LayoutMap slotOf(std::string_view board, int slot) const;
    void initMaterials();
    void showMaterial(int slot);
    void pickMaterial(int slot);

    void initSeasonings();
    void setListCell(const LayoutMap& cell, int seasoning);
    void pickSeasoning(int seasoning, std::optional<engine::Vec2> from = {});
    void putOnTray(int seasoning, std::optional<engine::Vec2> from);
    void showTraySlot(int slot);
    void flyToTray(int slot, engine::Vec2 from);
    void dragOnTray(int slot, engine::Vec2 home, const engine::TouchEvent& event);

    DevelopmentSelection selection() const;
    void updateMenuChipNumber();
    void updateChengBenNode();
    std::string_view refusal(const DevelopmentSelection& chosen) const;

    const MenuRow& recipe;
    std::vector<recipes::Material> materials;
    std::vector<Seasoning> seasonings;                 // all that the game has, in the order of the list
    std::array<std::optional<int>, slotCount> tray{};  // indexes into `seasonings`
    std::optional<int> lastPicked;
    engine::Weak<SeasoningPicker> relishNode;
    bool cooking = false;
};
