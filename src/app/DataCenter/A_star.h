#pragma once

#include <cstdlib>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "app/DataCenter/TilePoint.h"
#include "app/Shared.h"

// The shortest ways through the restaurant.
//
// Ways are kept and never compared with the floor again: whoever changes the floor empties the caches. The check of a
// new layout fills the local one, which becomes the official one when the layout holds.
class A_starModule {
public:
    using Path = std::vector<TilePoint>;          // from the start to the goal, both included
    using PathRef = std::shared_ptr<const Path>;  // nothing when there is no way

    static bool isWalkable(TilePoint cell);
    // In steps, if nothing is in the way.
    static int distance(TilePoint a, TilePoint b) { return std::abs(a.m - b.m) + std::abs(a.n - b.n); }
    // As near to the goal as one gets.
    static TilePoint endOfWay(TilePoint start, TilePoint goal);

    // The start may lie outside the room, as the door does. Without the cache, every search begins afresh.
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
