#include "app/CTAdorn/ThemeSetList.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "app/DataCenter/ConfigData.h"
#include "app/QVutil.h"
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
    std::set<int> sets;
    for (const auto& row : ConfigData->st_res_theme) sets.insert(row.theme_id);
    Suit_ScrollView.setInnerSize({Suit_ScrollView.size().width, rowHigh * static_cast<double>(sets.size())});
    for (const int theme_id : sets) addCell(theme_id);
    onTap(screen["Button_themename"], [this] { slide(); });
    slide();
}

// From where it stands, to the other end.
void ThemeSetList::slide() {
    left_move_key = !left_move_key;
    const Vec2 from = panel.position(), to{left_move_key ? -slideWay : 0, from.y};
    panel.stopAllActions();
    panel.run(moveTo(std::abs(to.x - from.x) / slideSpeed, to));
}

// Every set is shown at its first level, and none as active.
void ThemeSetList::addCell(int theme_id) {
    const auto levels = ConfigData->st_res_theme.find(theme_id);
    const std::size_t next = std::min<std::size_t>(2, levels.size());
    const LayoutMap cell = AllSceCell[theme_id] = QVutil->createCellNode("MainUI/Node_theme");
    for (const char* name : {"Text_themenameA_M", "Text_themenameB_M"})
        cell.text(name).setText(levels.front().theme_name);
    cell["Image_active"].setVisible(false);
    cell.text("Text_level1").setText("1");
    cell.text("Text_level2").setText(std::to_string(next));
    showValues(cell, levels.front(), "");
    showValues(cell, levels[next - 1], "_1");
    showOpen(cell, false);
    onTap(cell["Image_bg_noactive"], [this, theme_id] { setOpen(theme_id, true); });
    onTap(cell["Image_bg_active"], [this, theme_id] { setOpen(theme_id, false); });
    const Size inner = Suit_ScrollView.innerSize();
    cell.root->setPosition(inner.width / 2, inner.height - rowHigh * (theme_id - 0.5));
    Suit_ScrollView.addChild(cell.root);
}

// Seen from the top of the list, the cells below make room.
void ThemeSetList::setOpen(int theme_id, bool open) {
    showOpen(AllSceCell.at(theme_id), open);
    const double more = open ? openedBy : -openedBy;
    for (const auto& [id, cell] : AllSceCell) {
        if (id <= theme_id) cell.root->setPosition(cell.root->position() + Vec2{0, more});
    }
    const Size inner = Suit_ScrollView.innerSize();
    Suit_ScrollView.setInnerSize({inner.width, inner.height + more});
}
