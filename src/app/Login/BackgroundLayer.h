#pragma once

#include "app/LayoutMap.h"

// The restaurant on its square, behind everything that happens before the game begins.
namespace BackgroundLayer {

LayoutMap create();

}  // namespace BackgroundLayer
