#pragma once

#include <functional>

// Asks a player who is short of gold or diamonds whether to go and get some.
namespace ImageAlert {

enum Type { Type_Gold = 1, Type_Diamond = 2 };

void show(Type type, std::function<void(bool yes)> callback);

}  // namespace ImageAlert
