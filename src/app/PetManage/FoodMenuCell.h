#pragma once

#include "app/DataCenter/MenuData.h"
#include "app/PetManage/AmountControl.h"
#include "app/PetManage/ManageRow.h"

// The row of a place on the menu: the dish as guests find it, and its price.
class FoodMenuCell : public ManageRow {
public:
    explicit FoodMenuCell(engine::Node& root);

    // `place` counts from 1. `tapped` is called for taps on the row, if it has a dish.
    void init(const MainMenu& entry, int place, int page, const std::function<void()>& tapped);
    int getMenuID() const { return entry.menu_id; }
    // Lets the player choose a dish, beginning at the recipe `menu_id`.
    void openMenuLayer(int menu_id = 0, const MainMenu& replaced = {}) const;

    // What the tutorial points at, and the price that it teaches to set.
    engine::Node& GuideChangeBtn() const { return map()["Image_food"]; }
    engine::Node& GuideGetTxt() const { return map()["Image_pricebg"]; }
    engine::Node& GuideGetMenuBg() const { return map()["Image_choosebg"]; }
    engine::Node& GuideGetSubBtn() const { return map()["Button_minus"]; }
    void GuideSubCallfun();

private:
    void setUI();
    void showPrice(std::optional<int> recommended);
    void showAttributes(const FoodData* dish) const;
    void showTastes(const FoodData* dish) const;

    MainMenu entry;
    AmountControl price;
};
