#pragma once

#include <array>
#include <functional>

#include "app/DataCenter/MenuData.h"
#include "app/Menu/DevelopmentSelection.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"

// The five slots of a recipe: the player names the new dish and saves it into one, or opens another for chips.
class MenuProduceSaveLayer : public ScreenLayer {
public:
    explicit MenuProduceSaveLayer(DevelopmentSelection selection, std::function<void()> saved = {});

    // For the tutorial: the slot that it uses, and a function that opens this slot and saves the dish there without
    // asking.
    LayoutMap CheckGuide() const;
    void CheckGuideSaveMenu();

private:
    static constexpr int guideSlot = 2;

    const UnlockMenuData& recipe() const { return *MenuData->findMenu(selection.menu_id); }
    std::string& nameIn(int slot) { return names[slot - 1]; }
    CellList& slots() const;
    // Returns the card of the slot's dish, or the empty board of a slot without a dish.
    LayoutMap faceOf(const LayoutMap& cell, int slot) const;

    double widthOfSlots() const;
    void buildSlots();
    void showSlot(const LayoutMap& cell, int slot);
    void showFilled(const LayoutMap& card, int slot, const FoodData& dish);
    void showBoard(const LayoutMap& board, int slot);
    void bindName(const LayoutMap& face, int slot);
    void askForName(int slot);

    void ask(std::string_view question, std::function<void()> yes, std::function<void()> no = {});
    void tappedBoard(int slot);
    void askToUnlock();
    bool unlockNext();
    void replace(int slot);
    void save(int slot);
    // The profit per dish sold, before wages: with the dish that is on sale now, and with the new one in its place.
    struct Profit {
        std::int64_t now, then;
    };
    Profit profitOfReplacing(int slot) const;

    const DevelopmentSelection selection;
    const MenuRow& row;
    std::array<std::string, MenuDataModule::slotCount> names;  // as typed
};
