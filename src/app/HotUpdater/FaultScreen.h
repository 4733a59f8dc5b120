#pragma once

#include <functional>
#include <string>

// Shows a screen in place of a game that can't go on: the report of the fault, a button that restarts the game, and one
// that first deletes everything that was downloaded. It uses none of the shared modules, which may have failed to load.
void showFault(const std::string& report, const std::function<void()>& restart);
