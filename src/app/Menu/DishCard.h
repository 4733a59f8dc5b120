#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/DataCenter/MenuData.h"
#include "app/QvWidget/CellList.h"

inline constexpr double dishCardWidth = 322;  // including the gap beside it

// How dishes are shown side by side, to be compared. Tablets have tall cards, of which four fit. Low cards are wider if
// there are few.
struct DishStrip {
    std::string layout;
    ListShape shape;
};
// Returns the layout (`layout` or its "_tall" variant) and the shape of the list for this number of dishes, in a strip
// of this size.
DishStrip dishStrip(const std::string& layout, engine::Size strip, double dishes);
// Fills a strip with the cards of these dishes; `fill` sets up the buttons of each.
using FillDish = std::function<void(const LayoutMap& card, const FoodData& dish)>;
void showDishes(engine::Node& strip, const std::string& layout, const std::vector<FoodData>& dishes, FillDish fill);

// How wide the ScrollView_1 of a window can be.
double widestStrip(const engine::Node& window, engine::Size screen);
// Makes a window as wide as the cards in its ScrollView_1, which are `cards` wide together. Call it before the window
// is added. If the screen is too narrow for them, the window takes a tablet's whole height, which leaves room for tall
// cards.
void fitWindow(engine::Node& window, double cards, engine::Size screen);
// Like fitWindow(), but for a number of dishes. Their cards are tall if low ones don't fit side by side and the screen
// is high enough.
void fitWindowTo(engine::Node& window, double dishes, engine::Size screen);

// The picture of the niche that a dish stands in, in the colour of its recipe's quality. `shape` is "card" or "tall".
std::string nicheOf(const MenuRow& recipe, const std::string& shape);

// Returns the names of the dish's ingredients that have run out or were never in stock. As long as one is missing, the
// dish can't be offered.
std::string spentIngredients(const FoodData& dish);

// Fills a MenuUI/Node_dishCard or its tall variant. The buttons below the card belong to the layout around it.
void showDishCard(const LayoutMap& card, const FoodData& dish);
