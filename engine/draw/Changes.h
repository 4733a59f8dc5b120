#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

// Tells which parts of a surface get something else drawn on them than in the frame before. It compares square tiles
// by a digest of all that touches them, in its order. Lengths are pixels.
class Changes {
public:
    void begin(int width, int height);
    void note(const Rect& touched, std::uint64_t digest);
    // They do not overlap.
    std::span<const Rect> areas();
    void forget() { forgotten = true; }  // everything will be new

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
