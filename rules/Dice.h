#pragma once

#include <cstdint>
#include <functional>

// Gives a whole number between the two, both included. Who asks a rule to draw brings the dice.
using Dice = std::function<std::int64_t(std::int64_t lowest, std::int64_t highest)>;
