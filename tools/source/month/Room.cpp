// Furnishes the room again whenever it has grown, and upgrades the furniture.
#include "Owner.h"
#include "adorn.pb.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/FurnitureData.h"
#include "rules/formulas/Decorations.h"

namespace {

constexpr int floorTile = 1010101, wallpaper = 1010501, plant = 1010703, lavender = 1020701, moonRabbit = 1020702;
constexpr int for1 = 1010201, for2 = 1010202, for4 = 1010203, for8 = 1010204;
constexpr int smallStove = 1010401, stove = 1010402, largeStove = 1010403;

// What the owner wants in the room, the most important first. What does not fit, or is not on sale yet, is left out.
std::vector<int> wishList(int level) {
    const int best = level >= 6 ? largeStove : level >= 3 ? stove : smallStove;
    std::vector<int> wishes{best, for8, for4, for2, for1};
    for (int round = 0; round < 3; ++round)
        wishes.insert(wishes.end(), {for4, for2, for1, moonRabbit, best, for8, lavender, plant});
    return wishes;
}

// Whether the place is free, with a free cell all around it.
bool hasRoom(TilePoint first, TilePoint size) {
    const TilePoint entry = CTWallData->entryCell(), last = first + size - TilePoint{1, 1};
    if (!CTTileData->checkOnTileMap(last)) return false;
    if (entry.m <= last.m && entry.n >= first.n && entry.n <= last.n) return false;
    for (int m = first.m - 1; m <= last.m + 1; ++m) {
        for (int n = first.n - 1; n <= last.n + 1; ++n) {
            if (CTTileData->checkOnTileMap({m, n}) && CTTileData->cell({m, n})->index) return false;
        }
    }
    return true;
}

void putDown(const FurnitureRow& row) {
    for (int cell = 0; cell < CTTileData->Tile_M * CTTileData->Tile_N; ++cell) {
        const TilePoint first{cell / CTTileData->Tile_N + 1, cell % CTTileData->Tile_N + 1};
        for (const int direction : {1, 2}) {
            const TilePoint upright{row.furniture_wide, row.furniture_long};
            if (!hasRoom(first, direction == 1 ? upright : TilePoint{upright.n, upright.m})) continue;
            AdornRecord copy = CTAdornData->takeCopy(row.furniture_type, row.furniture_id).value();
            copy.m = first.m;
            copy.n = first.n;
            copy.direction = direction;
            const auto node = CTAdornCenter->build(copy, row.furniture_type);
            CTTileData->TileMapUI->addChild(node);
            return CTAdornData->AddLocalData(*node);
        }
    }
}

}  // namespace

void Owner::furnish() {
    const int level = me().ct_level;
    if (furnishedLevel == level || !canSpare(PROP_GOLD_ID, 5'000 * level)) return;
    open("Button_arrange", "Button_furniture");
    CTTileData->OneForAllTitle(floorTile, nullptr);
    CTWallData->OneForAllWall(wallpaper, nullptr);
    for (const auto& item : std::vector(CTTileData->Prop_info)) {
        if (item->node->type_id != FURNITURE_CHECKOUT) CTAdornData->takeOffMap(*item->node);
    }
    for (const int config_id : wishList(level)) {
        const FurnitureGoods goods = FurnitureData->getShopDataFromFurniture(config_id).value();
        const auto cart = FurnitureData->totalCost();
        const int currency = goods.terms->price_type;
        const bool canBuy =
            goods.terms->res_level <= level &&
            (currency == PROP_GOLD_ID ? cart.gold : cart.adorn_coin) + goods.terms->price <= owned(currency);
        if (canBuy || CTAdornData->getSortAdornData(goods.furniture->furniture_type).contains(config_id))
            putDown(*goods.furniture);
    }
    confirm("Button_3");
    if (me().ct_level == level) {  // otherwise it has grown again meanwhile
        EXPECT_TRUE(CTAdornData->Local_move_Adorn.empty() && FurnitureData->isShopCarEmpty())
            << "the room was not saved: " << dialogs.back();
        confirm("Button_guanbi");
    }
    furnishedLevel = level;
}

// Upgrades the furniture by one level, the lowest first, and all copies of an item together.
void Owner::raiseFurniture() {
    std::map<std::pair<int, int>, wire::CAdornLevelUp> copies;  // by level and item
    for (const auto& [id, piece] : CTAdornData->OnMap_Adorn_Data) copies[{piece.level, piece.config_id}].add_id(id);
    for (const auto& [kind, request] : copies) {
        const auto [level, config_id] = kind;
        const auto next =
            decorations::upgrade(ConfigData->st_res_furniture_level.find(config_id), level, request.id_size());
        if (next && next->restaurantLevel <= me().ct_level && canSpare(next->prop_id, 2 * next->price))
            ask<wire::SAdornLevelUp>(request);
    }
}
