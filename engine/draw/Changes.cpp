#include "engine/draw/Changes.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

constexpr int tile = 32;

}  // namespace

void Changes::begin(int width, int height) {
    columns = (width + tile - 1) / tile;
    rows = (height + tile - 1) / tile;
    before.swap(now);
    now.assign(std::size_t(columns) * rows, 0);
}

void Changes::note(const Rect& touched, std::uint64_t digest) {
    const auto tileAt = [](double pixel, int count) { return int(std::clamp(pixel / tile, 0.0, count - 1.0)); };
    const int left = tileAt(touched.x, columns), right = tileAt(touched.right(), columns);
    for (int row = tileAt(touched.y, rows), top = tileAt(touched.top(), rows); row <= top; ++row)
        for (int i = row * columns + left; i <= row * columns + right; ++i) now[i] = mixed(now[i], digest);
}

// Each run of changed tiles in a row becomes an area, or extends the one just below if that spans the same columns.
std::span<const Rect> Changes::areas() {
    found.clear();
    const bool isAllNew = std::exchange(forgotten, false) || before.size() != now.size();
    const auto differs = [&](int i) { return isAllNew || now[i] != before[i]; };
    for (int row = 0; row < rows; ++row)
        for (int end = 0; end < columns; ++end) {
            const int first = end;
            while (end < columns && differs(row * columns + end)) ++end;
            if (end == first) continue;
            const Rect run{double(first * tile), double(row * tile), double((end - first) * tile), tile};
            const auto below = std::ranges::find_if(found, [&](const Rect& area) {
                return area.x == run.x && area.width == run.width && area.top() == run.y;
            });
            if (below == found.end())
                found.push_back(run);
            else
                below->height += tile;
        }
    return found;
}

}  // namespace engine
