#include "app/CTAdorn/ThemeSetList.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "app/DataCenter/ConfigData.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"
#include "engine/Log.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double rowHigh = 60, openedBy = 160;
constexpr double slideWay = 295, slideSpeed = 800;

void showOpen(const LayoutMap& cell, bool open) {
    for (const char* name : {"Image_themebg", "Image_bg_active", "Text_themenameA_M", "Image_up"})
        cell[name].setVisible(open);
    for (const char* name : {"Image_bg_noactive", "Text_themenameB_M", "Image_down"}) cell[name].setVisible(!open);
}

void showValues(const LayoutMap& cell, const RestaurantThemeRow& row, std::string_view column) {
    int slot = 0;
    for (const int value : {row.value1, row.value2, row.value3})
        QVutil->createMap(cell[formatted("Image_shuxing{}{}", ++slot, column)])
            .text("Text_1")
            .setText(std::to_string(value));
}

}  // namespace

ThemeSetList::ThemeSetList(const LayoutMap& screen)
    : panel(screen["Node_left"]), Suit_ScrollView(screen.scroll("ScrollView_1")) {
    showSets();
    onTap(screen["Button_themename"], [this] { slide(); });
    slide();
}

// Opens or closes the panel, from wherever it is now.
void ThemeSetList::slide() {
    left_move_key = !left_move_key;
    const Vec2 from = panel.position(), to{left_move_key ? -slideWay : 0, from.y};
    panel.stopAllActions();
    panel.run(moveTo(std::abs(to.x - from.x) / slideSpeed, to));
}

void ThemeSetList::showSets() {
    std::vector<int> sets;
    for (const auto& row : ConfigData->st_res_theme) {
        if (!std::ranges::count(sets, row.theme_id)) sets.push_back(row.theme_id);
    }
    const auto heightOf = [this, sets](int index) { return rowHigh + (opened.contains(sets[index]) ? openedBy : 0); };
    fillList(Suit_ScrollView, "MainUI/Node_theme", sets,
             [this](const LayoutMap& cell, int theme_id) { showSet(cell, theme_id); }, {.lengthOf = heightOf});
}

// Every set is shown at its first level, and none as active.
void ThemeSetList::showSet(const LayoutMap& cell, int theme_id) {
    const auto levels = ConfigData->st_res_theme.find(theme_id);
    const std::size_t next = std::min<std::size_t>(2, levels.size());
    for (const char* name : {"Text_themenameA_M", "Text_themenameB_M"})
        cell.text(name).setText(levels.front().theme_name);
    cell["Image_active"].setVisible(false);
    cell.text("Text_level1").setText("1");
    cell.text("Text_level2").setText(std::to_string(next));
    showValues(cell, levels.front(), "");
    showValues(cell, levels[next - 1], "_1");
    const bool open = opened.contains(theme_id);
    showOpen(cell, open);
    // The list centres the whole layout, of which a closed set shows only the head.
    if (!open) cell.root->setPosition(cell.root->position() - Vec2{0, openedBy / 2});
    onTap(cell[open ? "Image_bg_active" : "Image_bg_noactive"], [this, theme_id] {
        if (!opened.erase(theme_id)) opened.insert(theme_id);
        showSets();
    });
}
