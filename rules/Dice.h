#pragma once

#include <cstdint>
#include <functional>

// Draws a random whole number from `lowest` to `highest`, both included. Rules that need chance are given a Dice by
// their callers.
using Dice = std::function<std::int64_t(std::int64_t lowest, std::int64_t highest)>;
