#pragma once

#include <cstdint>

namespace engine {

// The same seed gives the same numbers. Tests use a fixed seed.
void seedRandom(std::uint64_t seed);
// Draws a whole number from `lowest` to `highest`, both included.
std::int64_t randomBetween(std::int64_t lowest, std::int64_t highest);

}  // namespace engine
