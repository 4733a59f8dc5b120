#pragma once

#include <cstdlib>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "app/DataCenter/TilePoint.h"
#include "app/Shared.h"

// Finds the shortest paths through the restaurant.
//
// Paths are cached and never checked against the floor again: a caller that finds a cached path blocked must empty the
// cache. The check of a new layout fills the local cache, which replaces the official one once the layout is accepted.
class A_starModule {
public:
    using Path = std::vector<TilePoint>;          // from the start to the goal, both included
    using PathRef = std::shared_ptr<const Path>;  // null if there is no path

    static bool isWalkable(TilePoint cell);
    // How many steps it is from one cell to the other, if nothing is in the way.
    static int distance(TilePoint a, TilePoint b) { return std::abs(a.m - b.m) + std::abs(a.n - b.n); }
    // Returns the goal or, if it can't be reached, the reachable cell nearest to it.
    static TilePoint endOfWay(TilePoint start, TilePoint goal);

    // Finds a path. The start may lie outside the room, as the door does. With `Get_Cache`, looks in the official cache
    // first, and adds a new path to it. Without, always searches, and adds the path to the local cache.
    PathRef findPath(TilePoint start, TilePoint goal, bool Get_Cache = false);
    PathRef getPathToCache(TilePoint start, TilePoint goal) const;
    void cleanCache() { Path_Cache.clear(); }
    void cleanLocalCache() { Local_Path_Cache.clear(); }
    void LocalCacheToOfficial() { Path_Cache = std::exchange(Local_Path_Cache, {}); }

private:
    using Cache = std::map<std::pair<TilePoint, TilePoint>, PathRef>;
    Cache Path_Cache, Local_Path_Cache;
};
inline Shared<A_starModule> A_star;
