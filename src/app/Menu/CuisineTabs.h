#pragma once

#include <vector>

#include "app/QvWidget/ImageCheckBox.h"

// The tabs of the recipe book and of the restaurant's menu: tab 1 is cuisine 1, and so on.
namespace CuisineTabs {

// Returns the tabs of the layout. In the Korea edition, one more tab is added beside them for each cuisine that has
// none in the layout.
std::vector<ImageCheckBoxModule::Entry> of(engine::Node& bottom);

}  // namespace CuisineTabs

// Shrinks the book and its tabs on a narrow screen, until its frame fits.
void fitBook(engine::Node& book, double screenWidth);
