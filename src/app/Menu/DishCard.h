#pragma once

#include "app/DataCenter/MenuData.h"
#include "app/LayoutMap.h"

// With the air round it.
inline constexpr double dishCardWidth = 260;

// The picture that a dish stands in, "card" or "tall", in the colour of its recipe's quality.
std::string nicheOf(const MenuRow& recipe, const std::string& shape);

// Fills a MenuUI/Node_dishCard; the buttons below it belong to the layout that holds it.
void showDishCard(const LayoutMap& card, const FoodData& dish);
