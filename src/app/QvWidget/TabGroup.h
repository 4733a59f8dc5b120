#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/LayoutMap.h"
#include "app/QvWidget/QvCheckBoxGroup.h"

// How a layout names the two captions of a tab. "{}" stands for the tab's name. If the layout has no caption of that
// name, the tab's position is added to the name.
struct TabStyle {
    std::string_view normal = "Image_normal", chosen = "Image_chosen";
    bool scrolls = false;  // the tabs are in a scroll view
};

// Makes a group of the layout's tabs "CheckBox_<name>", and adds it to the layout's root.
engine::Ref<QvCheckBoxGroup> makeTabGroup(const LayoutMap& uimap, const std::vector<std::string_view>& names,
                                          const TabStyle& style = {});

// Returns the names of tabs that a table describes.
template <class Tabs, class Name = std::identity>
std::vector<std::string_view> namesOf(const Tabs& tabs, Name name = {}) {
    std::vector<std::string_view> names;
    for (const auto& tab : tabs) names.push_back(std::invoke(name, tab));
    return names;
}
