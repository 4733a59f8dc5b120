#pragma once

#include <ranges>
#include <string_view>

#include "app/LayoutMap.h"

// Fills the few cells that a layout contains itself, named `name`1, `name`2 and so on: `fill` takes a cell and its
// entry. Cells without an entry are hidden, and entries without a cell aren't shown.
template <class Entries, class Fill>
void fillSlots(const LayoutMap& layout, std::string_view name, Entries&& entries, Fill fill) {
    auto entry = std::ranges::begin(entries);
    for (int slot = 1; engine::Node* cell = layout.find(numbered(name, slot)); ++slot) {
        cell->setVisible(entry != std::ranges::end(entries));
        if (cell->isVisible()) fill(LayoutMap(engine::Ref<engine::Node>(cell)), *entry++);
    }
}
