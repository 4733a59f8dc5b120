#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

// Finds the parts of a surface where this frame differs from the last one. It compares square tiles by a digest of
// everything that touches them, in drawing order. Lengths are in pixels.
class Changes {
public:
    void begin(int width, int height);
    void note(const Rect& touched, std::uint64_t digest);
    // The changed parts, which do not overlap.
    std::span<const Rect> areas();
    void forget() { forgotten = true; }  // the next areas() cover the whole surface

    static std::uint64_t mixed(std::uint64_t digest, std::uint64_t more) {
        digest = (digest ^ more) * 0x9E3779B97F4A7C15;
        return digest ^ digest >> 29;
    }

private:
    int columns = 0, rows = 0;
    bool forgotten = false;
    std::vector<std::uint64_t> now, before;
    std::vector<Rect> found;
};

}  // namespace engine
