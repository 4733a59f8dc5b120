#include "app/DataCenter/PropData.h"

#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "reward.pb.h"

std::int64_t* PropDataModule::currency(int prop_id) {
    auto& player = RoleData->player_info;
    switch (prop_id) {
        case PROP_GOLD_ID:
            return &player.gold;
        case PROP_PINK_DIAMOND_ID:
            return &player.pink_diamond;
        case PROP_BLUE_DIAMOND_ID:
            return &player.blue_diamond;
        case PROP_ZELK_COIN_ID:
            return &player.zelk_coin;
        case PROP_ADORN_COIN_ID:
            return &player.adorn_coin;
        case PROP_FRIEND_POINT:
            return &player.friend_point;
        case PROP_AD_COIN:
            return &player.ad_coin;
        default:
            return nullptr;
    }
}

void PropDataModule::addProp(const wire::PropItemData& prop) { propData[prop.prop_id()] = prop.num(); }

std::int64_t PropDataModule::getPropNums(int prop_id) const {
    if (const auto* count = currency(prop_id)) return *count;
    const auto prop = propData.find(prop_id);
    return prop == propData.end() ? 0 : prop->second;
}

std::int64_t PropDataModule::getPropNumsAddPinkDiamond(int prop_id) const {
    return getPropNums(prop_id) + RoleData->player_info.pink_diamond;
}
