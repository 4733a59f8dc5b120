#pragma once

#include "app/LayoutMap.h"

// The background of all screens before the game begins: the restaurant on its square.
namespace BackgroundLayer {

LayoutMap create();

}  // namespace BackgroundLayer
