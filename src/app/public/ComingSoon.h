#pragma once

#include <string_view>

// Tells the player, instead of opening it, that a screen is still to be built.
void comingSoon(std::string_view name);
