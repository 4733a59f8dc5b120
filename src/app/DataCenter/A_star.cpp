#include "app/DataCenter/A_star.h"

#include <algorithm>
#include <bit>
#include <cstdint>

#include "app/DataCenter/CTTileData.h"

namespace {

// The steps that are still to be explored, by number. take() removes and returns the lowest.
class OpenSteps {
public:
    explicit OpenSteps(int most) : bits(most / 64 + 1) {}
    void add(int step) { bits[step / 64] |= bit(step); }
    void remove(int step) { bits[step / 64] &= ~bit(step); }
    // -1 when there is none.
    int take() {
        for (std::uint64_t& word : bits) {
            if (!word) continue;
            const int step = static_cast<int>(&word - bits.data()) * 64 + std::countr_zero(word);
            word &= word - 1;
            return step;
        }
        return -1;
    }

private:
    static std::uint64_t bit(int step) { return std::uint64_t{1} << step % 64; }
    std::vector<std::uint64_t> bits;
};

struct Step {
    TilePoint cell;
    int steps;  // from the start
    int father;
};

// Returns the shortest path. If the goal can't be reached, the path ends at the reachable cell nearest to it. Among
// equally short paths, the order of the neighbours decides, and which step was found first, so that people keep to the
// same paths.
//
// A step toward the goal leaves the least possible length of the whole path as it is; a step away from it adds two. So
// the open steps need no sorting: each is either `direct`, or a `detour` for when nothing direct is left.
A_starModule::Path search(TilePoint start, TilePoint goal) {
    constexpr int unknown = -1, blocked = -2;
    const CTTileDataModule& room = *CTTileData;
    const int cells = room.Tile_M * room.Tile_N;
    const auto numberOf = [&](TilePoint cell) { return (cell.m - 1) * room.Tile_N + cell.n - 1; };
    std::vector<int> stepAt(cells, unknown);
    if (room.checkOnTileMap(start)) stepAt[numberOf(start)] = 0;
    std::vector<Step> found;
    found.reserve(cells + 1);
    found.push_back({start, 0, -1});
    OpenSteps direct(cells + 1), detour(cells + 1);

    int current = 0;
    while (found[current].cell != goal) {
        const Step from = found[current];
        const int left = A_starModule::distance(from.cell, goal);
        for (const TilePoint way : {TilePoint{0, -1}, {0, 1}, {-1, 0}, {1, 0}}) {
            const Step step{from.cell + way, from.steps + 1, current};
            if (!room.checkOnTileMap(step.cell)) continue;
            int& known = stepAt[numberOf(step.cell)];
            if (known == unknown && !A_starModule::isWalkable(step.cell)) known = blocked;
            if (known == unknown) {
                known = static_cast<int>(found.size());
                found.push_back(step);
                (A_starModule::distance(step.cell, goal) < left ? direct : detour).add(known);
            } else if (known != blocked && found[known].steps > step.steps) {
                found[known] = step;
                detour.remove(known);
                direct.add(known);
            }
        }
        if ((current = direct.take()) >= 0) continue;
        std::swap(direct, detour);
        if ((current = direct.take()) >= 0) continue;
        const auto missing = [goal](const Step& step) { return A_starModule::distance(step.cell, goal); };
        current = static_cast<int>(std::ranges::min_element(found, {}, missing) - found.begin());
        break;
    }
    A_starModule::Path path(found[current].steps + 1);
    for (int step = current; step >= 0; step = found[step].father) path[found[step].steps] = found[step].cell;
    return path;
}

}  // namespace

bool A_starModule::isWalkable(TilePoint cell) {
    const TileCellData* data = CTTileData->checkOnTileMap(cell) ? CTTileData->cell(cell) : nullptr;
    return data && data->index != 1;
}

TilePoint A_starModule::endOfWay(TilePoint start, TilePoint goal) { return search(start, goal).back(); }

A_starModule::PathRef A_starModule::findPath(TilePoint start, TilePoint goal, bool Get_Cache) {
    if (!isWalkable(goal)) return nullptr;
    if (const auto known = Get_Cache ? getPathToCache(start, goal) : nullptr) return known;
    Path path = search(start, goal);
    if (path.back() != goal) return nullptr;
    Cache& cache = Get_Cache ? Path_Cache : Local_Path_Cache;
    cache[{goal, start}] = std::make_shared<Path>(path.rbegin(), path.rend());
    return cache[{start, goal}] = std::make_shared<Path>(std::move(path));
}

A_starModule::PathRef A_starModule::getPathToCache(TilePoint start, TilePoint goal) const {
    const auto found = Path_Cache.find({start, goal});
    return found == Path_Cache.end() ? nullptr : found->second;
}
