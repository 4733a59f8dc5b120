#pragma once

// Leaving takes two presses of the back key: the first one says farewell.
namespace QvExitTip {

void onExit();

}  // namespace QvExitTip
