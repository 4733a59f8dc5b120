#pragma once

#include <ranges>
#include <string_view>

#include "app/LayoutMap.h"

// For a few cells that a layout holds itself, as `name`1, `name`2 ...: `fill` takes a cell and its entry. Cells that
// are left over are hidden, entries that are left over are not shown.
template <class Entries, class Fill>
void fillSlots(const LayoutMap& layout, std::string_view name, Entries&& entries, Fill fill) {
    auto entry = std::ranges::begin(entries);
    for (int slot = 1; engine::Node* cell = layout.find(numbered(name, slot)); ++slot) {
        cell->setVisible(entry != std::ranges::end(entries));
        if (cell->isVisible()) fill(LayoutMap(engine::Ref<engine::Node>(cell)), *entry++);
    }
}
