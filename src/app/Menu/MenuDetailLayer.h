#pragma once

#include <cstdint>
#include <vector>

#include "app/Menu/MenuStateView.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/ScreenLayer.h"
#include "app/public/Handout.h"
#include "rules/formulas/Recipes.h"

struct UnlockMenuData;

// One recipe of the player, with the dish in each of its slots. A swipe leads to the next one of the book's page; chips
// open slots and raise the level.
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

    // With the chips that the server has not heard of yet.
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
    int levelShown = 0;    // which a held finger raises before the server does
    bool turning = false;  // to another recipe
    Handout chips;
    bool warned = false;  // once a hold
    engine::Ref<QvCheckBoxGroup> slots;
    MenuStateView leidaNode;
    MaterialCells materialCells;
    LayoutMap chipExpNode;
    engine::Vec2 rightHome, plateHome;
};
