#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/DataCenter/MenuData.h"
#include "app/QvWidget/CellList.h"

inline constexpr double dishCardWidth = 322;  // with the air beside it

// Dishes side by side, to be compared. Tablets have tall cards, of which four fit; low ones are wider where there are
// few.
struct DishStrip {
    std::string layout;
    ListShape shape;
};
// Of so many cards from this layout, or from its "_tall" one, in a strip of this size.
DishStrip dishStrip(const std::string& layout, engine::Size strip, double dishes);
// Fills a strip with the cards of these dishes; `fill` sees to the buttons.
using FillDish = std::function<void(const LayoutMap& card, const FoodData& dish)>;
void showDishes(engine::Node& strip, const std::string& layout, const std::vector<FoodData>& dishes, FillDish fill);

// How wide the ScrollView_1 of a window can be.
double widestStrip(const engine::Node& window, engine::Size screen);
// Makes a window as wide as the cards in its ScrollView_1, before it is added. When a tablet is too narrow for them,
// the window takes its whole height, which is room for tall ones.
void fitWindow(engine::Node& window, double cards, engine::Size screen);
// The same for a number of equal cards, in the shape that shows them best.
void fitWindowTo(engine::Node& window, double dishes, engine::Size screen);

// The picture that a dish stands in, "card" or "tall", in the colour of its recipe's quality.
std::string nicheOf(const MenuRow& recipe, const std::string& shape);

// The ingredients of a dish that have run out or were never there, by name. While there are any, it can't be offered.
std::string spentIngredients(const FoodData& dish);

// Fills a MenuUI/Node_dishCard, or a tall one; the buttons below it belong to the layout that holds it.
void showDishCard(const LayoutMap& card, const FoodData& dish);
