#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/LayoutMap.h"
#include "app/QvWidget/QvCheckBoxGroup.h"

// How a layout names the two captions of a tab. "{}" stands for the tab's name; a caption that the layout does not have
// is looked for with the tab's position after it.
struct TabStyle {
    std::string_view normal = "Image_normal", chosen = "Image_chosen";
    bool scrolls = false;  // the tabs stand in a scroll view
};

// The group of the layout's tabs "CheckBox_<name>", added to its root.
engine::Ref<QvCheckBoxGroup> makeTabGroup(const LayoutMap& uimap, const std::vector<std::string_view>& names,
                                          const TabStyle& style = {});

// For tabs that a table describes.
template <class Tabs, class Name = std::identity>
std::vector<std::string_view> namesOf(const Tabs& tabs, Name name = {}) {
    std::vector<std::string_view> names;
    for (const auto& tab : tabs) names.push_back(std::invoke(name, tab));
    return names;
}
