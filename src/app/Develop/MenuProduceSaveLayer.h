#pragma once

#include <array>
#include <functional>

#include "app/DataCenter/MenuData.h"
#include "app/Develop/DevelopmentSelection.h"
#include "app/ScreenLayer.h"

// The five slots of a recipe: the player names the new dish and saves it into one, or opens another for chips.
class MenuProduceSaveLayer : public ScreenLayer {
public:
    explicit MenuProduceSaveLayer(DevelopmentSelection selection, std::function<void()> saved = {});

    // The tutorial's slot, and its way to open it and save there without a question.
    LayoutMap CheckGuide() const { return cellOf(guideSlot); }
    void CheckGuideSaveMenu();

private:
    static constexpr int guideSlot = 2;

    const UnlockMenuData& recipe() const { return *MenuData->findMenu(selection.menu_id); }
    const LayoutMap& cellOf(int slot) const { return cells[slot - 1]; }
    std::string nameIn(int slot) const;

    void buildSlots();
    void showFilled(int slot, const FoodData& dish);
    void showBoards();
    void bindName(int slot);
    void askForName(int slot);

    void ask(std::string_view question, std::function<void()> yes, std::function<void()> no = {});
    void tappedBoard(int slot);
    void askToUnlock();
    bool unlockNext();
    void replace(int slot);
    void save(int slot);

    const DevelopmentSelection selection;
    const MenuRow& row;
    std::array<LayoutMap, MenuDataModule::slotCount> cells;
};
