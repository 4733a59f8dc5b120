#pragma once

#include <set>

#include "app/LayoutMap.h"

// The decoration sets, on a panel that slides in from the left of the arrange screen. A set opens to show what its next
// level brings. Sets give nothing so far, and the layout keeps the panel hidden.
class ThemeSetList {
public:
    explicit ThemeSetList(const LayoutMap& screen);
    ThemeSetList(const ThemeSetList&) = delete;
    ThemeSetList& operator=(const ThemeSetList&) = delete;

private:
    void slide();
    void showSets();
    void showSet(const LayoutMap& cell, int theme_id);

    engine::Node& panel;
    engine::ScrollView& Suit_ScrollView;
    std::set<int> opened;
    bool left_move_key = false;  // closed, or closing
};
