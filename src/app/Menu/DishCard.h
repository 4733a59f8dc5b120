#pragma once

#include <string>

#include "app/DataCenter/MenuData.h"
#include "app/QvWidget/CellList.h"

inline constexpr double dishCardWidth = 322, wideCardWidth = 566;  // with the air beside it

// Dishes side by side, to be compared. Tablets have tall cards, of which four fit; on phones a few dishes get wide
// ones.
struct DishStrip {
    std::string layout;
    ListShape shape;
};
// Of so many cards from this layout, or from its "_tall" or "_wide" one, in a strip of this size.
DishStrip dishStrip(const std::string& layout, engine::Size strip, std::size_t dishes);

// How wide the ScrollView_1 of a window can be.
double widestStrip(const engine::Node& window, engine::Size screen);
// Makes a window as wide as the cards in its ScrollView_1, before it is added. When a tablet is too narrow for them,
// the window takes its whole height, which is room for tall ones.
void fitWindow(engine::Node& window, double cards, engine::Size screen);
// The same for a number of equal cards, in the shape that shows them best.
void fitWindowTo(engine::Node& window, std::size_t dishes, engine::Size screen);

// The picture that a dish stands in, "card" or "tall", in the colour of its recipe's quality.
std::string nicheOf(const MenuRow& recipe, const std::string& shape);

// Fills a MenuUI/Node_dishCard, or a tall one; the buttons below it belong to the layout that holds it.
void showDishCard(const LayoutMap& card, const FoodData& dish);
