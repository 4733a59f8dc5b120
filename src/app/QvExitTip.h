#pragma once

#include "app/LayoutMap.h"

// Leaving takes two presses of the back key: the first one says farewell.
namespace QvExitTip {

void onExit();
bool isShown();
LayoutMap createExitLayer();  // the farewell, for the middle of the screen

}  // namespace QvExitTip
