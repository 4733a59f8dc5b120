#pragma once

#include "rules/formulas/Decorations.h"

namespace engine {
class Image;
}

// Shows the icon of a decoration's attribute. While a finger rests on `icon`, a bubble explains the attribute. On
// `rangeIcon`, the bubble tells how far the attribute reaches.
void showAttribute(const decorations::Attribute& attribute, engine::Image& icon, engine::Image& rangeIcon);

// The height of an attribute's row.
inline constexpr double attributeRowHigh = 30;
// Returns how far the first attribute's row is above the middle of all attribute rows of this level.
double firstAttributeRow(const FurnitureLevelRow& level);
