#pragma once

#include "app/LayoutMap.h"

// Leaving the game takes two presses of the back key: the first one only shows a farewell.
namespace QvExitTip {

void onExit();
bool isShown();
LayoutMap createExitLayer();  // the farewell, for the middle of the screen

}  // namespace QvExitTip
