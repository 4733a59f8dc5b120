#pragma once

#include <functional>
#include <string>

// What stands in place of a game that can't go on: the report of the fault, a new start, and the same without anything
// that was downloaded. It needs none of the shared modules, which may have failed to load.
void showFault(const std::string& report, const std::function<void()>& restart);
