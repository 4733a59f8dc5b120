#pragma once

#include <vector>

#include "app/QvWidget/ImageCheckBox.h"

// The tabs of the recipe book and of the restaurant's menu: tab 1 is cuisine 1, and so on.
namespace CuisineTabs {

// Takes those of the layout; in Korea, cuisines that it has no tabs for get theirs beside them.
std::vector<ImageCheckBoxModule::Entry> of(engine::Node& bottom);

}  // namespace CuisineTabs

// On a narrow screen the book shrinks, tabs and all, until its frame is in sight.
void fitBook(engine::Node& book, double screenWidth);
