#include "app/DataCenter/FurnitureData.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "rules/Ids.h"

namespace {

std::vector<FurnitureGoods> goodsWith(int FurnitureRow::* column, int value) {
    std::vector<FurnitureGoods> found;
    for (const auto& [index, slot] : ShopData->offerOf(Adorn_Type)) {
        const ShopRow* terms = ConfigData->st_shop.find(Adorn_Type, slot.goods_id);
        if (!terms || terms->item_type != RW_ADORN) continue;
        const FurnitureRow* furniture = ConfigData->st_res_furniture.find(terms->item_id);
        if (furniture && furniture->*column == value) found.push_back({furniture, terms, index, slot.buy_num});
    }
    return found;
}

}  // namespace

// ---- goods ----

bool FurnitureDataModule::isShopData() const { return !ShopData->offerOf(Adorn_Type).empty(); }

std::vector<FurnitureGoods> FurnitureDataModule::getSortCommodityDataFromType(int furniture_type) const {
    return goodsWith(&FurnitureRow::furniture_type, furniture_type);
}

std::vector<FurnitureGoods> FurnitureDataModule::getSortCommodityDataFromThemeType(int theme_type) const {
    return goodsWith(&FurnitureRow::theme_type, theme_type);
}

std::optional<FurnitureGoods> FurnitureDataModule::getShopDataFromFurniture(int config_id) const {
    const auto found = goodsWith(&FurnitureRow::furniture_id, config_id);
    return found.empty() ? std::nullopt : std::optional(found.front());
}

const std::map<int, std::vector<const FurnitureRow*>>& FurnitureDataModule::getTemeFurnitureData() {
    if (temeData.empty()) {
        for (const FurnitureRow& row : ConfigData->st_res_furniture) temeData[row.theme_type].push_back(&row);
    }
    return temeData;
}

// ---- the cart ----

bool FurnitureDataModule::addShopCarData(int config_id) {
    if (!shopCarData.contains(config_id)) {
        const auto goods = getShopDataFromFurniture(config_id);
        if (!goods) return false;
        shopCarData[config_id].goods = *goods;
    }
    ++shopCarData[config_id].number;
    return true;
}

void FurnitureDataModule::removeShopCarData(int config_id, int units) {
    const auto entry = shopCarData.find(config_id);
    if (entry != shopCarData.end() && (entry->second.number -= units) <= 0) shopCarData.erase(entry);
}

int FurnitureDataModule::getShopCarNumber(int config_id) const {
    const auto entry = shopCarData.find(config_id);
    return entry == shopCarData.end() ? 0 : entry->second.number;
}

std::vector<FurnitureDataModule::ShopCarRow> FurnitureDataModule::getSortShopCarData() const {
    std::vector<ShopCarRow> rows;
    for (const auto& [config_id, row] : shopCarData) rows.push_back(row);
    std::ranges::stable_sort(rows, {}, &ShopCarRow::number);
    return rows;
}

FurnitureDataModule::Cost FurnitureDataModule::totalCost() const {
    Cost cost;
    for (const auto& [config_id, row] : shopCarData) {
        const ShopRow& terms = *row.goods.terms;
        cost.res_level = std::max(cost.res_level, terms.res_level);
        cost.player_level = std::max(cost.player_level, terms.player_level);
        const auto price = std::int64_t{terms.price} * row.number;
        if (terms.price_type == PROP_GOLD_ID) cost.gold += price;
        if (terms.price_type == PROP_ADORN_COIN_ID) cost.adorn_coin += price;
        if (terms.price_type == PROP_PINK_DIAMOND_ID) cost.pink_diamond += price;
    }
    return cost;
}

FurnitureDataModule::Verdict FurnitureDataModule::isClearShopCar() const {
    const Cost cost = totalCost();
    const auto& player = RoleData->player_info;
    if (!cost.gold && !cost.adorn_coin && !cost.pink_diamond) return nothingToPay;
    if (player.gold < cost.gold) return goldShort;
    if (player.adorn_coin < cost.adorn_coin)
        return player.adorn_coin + player.pink_diamond >= cost.adorn_coin ? diamondsForCoins : coinsShort;
    if (player.pink_diamond < cost.pink_diamond) return diamondsShort;
    if (player.ct_level < cost.res_level) return restaurantTooLow;
    if (player.level < cost.player_level) return playerTooLow;
    return payable;
}
