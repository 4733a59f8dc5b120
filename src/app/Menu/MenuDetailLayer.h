#pragma once

#include <cstdint>
#include <vector>

#include "app/Menu/MenuStateView.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/ScreenLayer.h"
#include "app/public/Handout.h"
#include "rules/formulas/Recipes.h"

struct UnlockMenuData;

// One recipe of the player, with the dish in each of its slots. A swipe leads to the next recipe on the book's page.
// Chips open slots and raise the recipe's level.
class MenuDetailLayer : public ScreenLayer {
public:
    // `ownMenuData`: the recipes to leaf through, this one among them.
    MenuDetailLayer(int menu_id, std::vector<int> ownMenuData);

private:
    void fillHeight();
    void bindControls();
    void bindFeeding();
    void beginFeeding();
    void makeSlots();
    void listen();
    void initDetailUI(int menu_id);
    void slideIn();

    const UnlockMenuData& menu() const;
    const MenuRow& row() const;

    void updateSlots();
    void chooseSlot(int slot);
    void updateMenuGridData();
    void askToUnlock();

    // chipsLeft() and progress() run ahead of the server's replies. chipsLeft() leaves out all chips that were given.
    // progress() counts those that a held finger has given.
    std::int64_t chipsLeft() const;
    recipes::Progress progress() const;
    void updateMenuChipData();
    void showProgress();
    void feed(bool held);
    void sendFed(int count) const;
    void updateMenuDetailLvelGird();
    void playeLevelTx();

    void swiped(engine::Vec2 way);

    const std::vector<int> ownMenuData;
    int menuId = 0, selectGirdId = 1;
    int levelShown = 0;    // a held finger raises it before the server does
    bool turning = false;  // to another recipe
    Handout chips;
    bool warned = false;  // so that a long press warns only once
    engine::Ref<QvCheckBoxGroup> slots;
    MenuStateView leidaNode;
    MaterialCells materialCells;
    LayoutMap chipExpNode;
    engine::Vec2 rightHome, plateHome;
};
