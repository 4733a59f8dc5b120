#pragma once

#include <string>
#include <vector>

#include "app/QvWidget/NewScrollView.h"
#include "app/QvWidget/QvCheckBoxGroup.h"
#include "app/ScreenLayer.h"

struct MenuRow;

// A screen over the scene, with the parts that screens are made of: tabs, a long list, a dialog, a toast, item cells,
// bars and buttons.
class ShowPopups : public ScreenLayer {
public:
    ShowPopups();

private:
    void makeTabs();
    void showDishes(int cuisine);
    LayoutMap fillDish(LayoutMap card, int index);
    void makeItems();
    void wireControls();

    void offer(const std::string& question);
    void reward(int gold);
    void setDone(double percent);

    engine::Ref<QvCheckBoxGroup> tabs;
    engine::Ref<NewScrollView> list;
    std::vector<const MenuRow*> dishes;
    int columns = 1;
    bool marksNew = true;
};
