#include "engine/Random.h"

#include <algorithm>
#include <random>

namespace engine {

namespace {
std::mt19937_64 generator;
}

void seedRandom(std::uint64_t seed) { generator.seed(seed); }

std::int64_t randomBetween(std::int64_t lowest, std::int64_t highest) {
    const auto [low, high] = std::minmax(lowest, highest);
    return std::uniform_int_distribution<std::int64_t>(low, high)(generator);
}

}  // namespace engine
