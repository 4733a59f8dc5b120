#pragma once

#include "app/DataCenter/MenuData.h"
#include "app/LayoutMap.h"

// With the air round it.
inline constexpr double dishCardWidth = 392;

// Fills the card of a dish, MenuUI/Node_salefood or one of its kind, all but the buttons.
void showDishCard(const LayoutMap& card, const FoodData& dish);
