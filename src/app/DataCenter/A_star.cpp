#include "app/DataCenter/A_star.h"

#include <algorithm>
#include <cstdlib>

#include "app/DataCenter/CTTileData.h"

namespace {

bool isWalkable(TilePoint cell) {
    const TileCellData* data = CTTileData->checkOnTileMap(cell) ? CTTileData->cell(cell) : nullptr;
    return data && data->index != 1;
}

int distance(TilePoint a, TilePoint b) { return std::abs(a.m - b.m) + std::abs(a.n - b.n); }

struct Step {
    TilePoint cell;
    int steps = 0;  // from the start
    int total = 0;  // at least, to the goal
    int father = -1;
    bool open = true;
};

// Of equally short ways the order of the neighbours decides, and who was found first: people keep to the same ways.
A_starModule::Path search(TilePoint start, TilePoint goal) {
    std::vector<Step> found{{start, 0, distance(start, goal), -1, false}};
    std::map<TilePoint, int> known{{start, 0}};
    int current = 0;
    while (found[current].cell != goal) {
        for (const TilePoint way : {TilePoint{0, -1}, {0, 1}, {-1, 0}, {1, 0}}) {
            const TilePoint cell = found[current].cell + way;
            if (!isWalkable(cell)) continue;
            const int steps = found[current].steps + 1, total = steps + distance(cell, goal);
            const auto [place, isNew] = known.emplace(cell, static_cast<int>(found.size()));
            if (isNew) {
                found.push_back({cell, steps, total, current});
            } else if (Step& step = found[place->second]; step.open && step.total > total) {
                step = {cell, steps, total, current};
            }
        }
        int next = -1;
        for (int i = 0; i < std::ssize(found); ++i) {
            if (found[i].open && (next < 0 || found[i].total < found[next].total)) next = i;
        }
        if (next < 0) return {};
        found[current = next].open = false;
    }
    A_starModule::Path path;
    for (int step = current; step >= 0; step = found[step].father) path.push_back(found[step].cell);
    std::reverse(path.begin(), path.end());
    return path;
}

}  // namespace

A_starModule::PathRef A_starModule::findPath(TilePoint start, TilePoint goal, bool Get_Cache) {
    if (!isWalkable(goal)) return nullptr;
    if (const auto known = Get_Cache ? getPathToCache(start, goal) : nullptr) return known;
    Path path = search(start, goal);
    if (path.empty()) return nullptr;
    Cache& cache = Get_Cache ? Path_Cache : Local_Path_Cache;
    cache[{goal, start}] = std::make_shared<Path>(path.rbegin(), path.rend());
    return cache[{start, goal}] = std::make_shared<Path>(std::move(path));
}

A_starModule::PathRef A_starModule::getPathToCache(TilePoint start, TilePoint goal) const {
    const auto found = Path_Cache.find({start, goal});
    return found == Path_Cache.end() ? nullptr : found->second;
}
