#pragma once

#include <initializer_list>
#include <string_view>

#include "app/LayoutMap.h"
#include "app/QvWidget/QvCheckBoxGroup.h"

// The group of a layout's tabs, added to its root. Each tab holds its two captions: under these names, or under these
// followed by its position.
engine::Ref<QvCheckBoxGroup> makeTabGroup(const LayoutMap& uimap, std::initializer_list<std::string_view> tabs,
                                          std::string_view normal = "Image_normal",
                                          std::string_view chosen = "Image_chosen");
