#pragma once

#include "rules/formulas/Decorations.h"

namespace engine {
class Image;
}

// The icons of what a decoration gives and of how far that reaches. Held, each says what it means.
void showAttribute(const decorations::Attribute& attribute, engine::Image& icon, engine::Image& rangeIcon);
