#pragma once

#include <cstdint>
#include <unordered_map>

#include "app/Shared.h"

namespace wire {
class PropItemData;
}

// How many of each item and currency the player owns. Seven currencies live in RoleData, the rest here.
class PropDataModule {
public:
    void addProp(const wire::PropItemData& prop);
    std::int64_t getPropNums(int prop_id) const;
    // Like getPropNums(), plus the pink diamonds. For items that these can replace.
    std::int64_t getPropNumsAddPinkDiamond(int prop_id) const;

    // The field of RoleData that counts this currency; nothing for any other item.
    static std::int64_t* currency(int prop_id);

private:
    std::unordered_map<int, std::int64_t> propData;
};
inline Shared<PropDataModule> PropData;
