#pragma once

#include <cstdint>

namespace engine {

// The same seed gives the same numbers: tests fix it.
void seedRandom(std::uint64_t seed);
// A whole number between the two, both included.
std::int64_t randomBetween(std::int64_t lowest, std::int64_t highest);

}  // namespace engine
