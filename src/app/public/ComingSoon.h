#pragma once

#include <string_view>

// Tells the player, instead of opening it, that a screen is still to be built. The name goes to the log.
void comingSoon(std::string_view name);
