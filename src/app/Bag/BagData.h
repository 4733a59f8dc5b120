#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "rules/Ids.h"

namespace Item_Type {
inline constexpr std::string_view ITEM = "ITEM_PROP", EQUIP = "ITEM_EQUIP", CHIP = "ITEM_CHIP",
                                  TREASURE = "ITEM_TREASURE";
}

inline std::optional<std::string_view> get_Item_Type_by_rewardtype(int reward_type) {
    if (reward_type == RW_PROP) return Item_Type::ITEM;
    if (reward_type == RW_EQUIP) return Item_Type::EQUIP;
    return {};
}

inline std::optional<Reward_Type> get_Reward_Type_by_Item_Type(std::string_view item_type) {
    if (item_type == Item_Type::ITEM) return RW_PROP;
    if (item_type == Item_Type::EQUIP) return RW_EQUIP;
    return {};
}

// A player's bag.
struct BagData {
    std::map<std::pair<int, std::string_view>, std::int64_t> items;  // by id and Item_Type
    int box_id = 0;                                                  // the crystal box that is being opened

    std::int64_t itemNum(int item_id, std::string_view item_type) const {
        const auto found = items.find({item_id, item_type});
        return found == items.end() ? 0 : found->second;
    }
};
