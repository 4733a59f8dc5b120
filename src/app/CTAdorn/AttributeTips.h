#pragma once

#include "rules/formulas/Decorations.h"

namespace engine {
class Image;
}

// The icons of what a decoration gives and of how far that reaches. Held, each says what it means.
void showAttribute(const decorations::Attribute& attribute, engine::Image& icon, engine::Image& rangeIcon);

// The rows that a level has stand together: how far above their middle the first one does.
inline constexpr double attributeRowHigh = 30;
double firstAttributeRow(const FurnitureLevelRow& level);
