#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "app/Shared.h"

struct FurnitureRow;
struct ShopRow;

// A decoration that the shop sells.
struct FurnitureGoods {
    const FurnitureRow* furniture = nullptr;
    const ShopRow* terms = nullptr;  // price, and who may buy it
    int index = 0;                   // its slot
    int buy_num = 0;                 // bought so far
};

// The furniture shop: its goods by kind and by set, and the cart of a player who is arranging the restaurant.
class FurnitureDataModule {
public:
    // ---- goods, in the order of their slots; ShopData keeps them ----
    bool isShopData() const;
    std::vector<FurnitureGoods> getSortCommodityDataFromType(int furniture_type) const;
    std::vector<FurnitureGoods> getSortCommodityDataFromThemeType(int theme_type) const;
    std::optional<FurnitureGoods> getShopDataFromFurniture(int config_id) const;
    // Every decoration by its set, whether the shop sells it or not.
    const std::map<int, std::vector<const FurnitureRow*>>& getTemeFurnitureData();

    // ---- the cart: every piece on the map that is not bought yet is one of its units ----
    struct ShopCarRow {
        FurnitureGoods goods;
        int number = 0;
    };
    // Adds one unit of a decoration to the cart, whatever the limits. Returns false if the shop doesn't sell it.
    bool addShopCarData(int config_id);
    void removeShopCarData(int config_id, int units = 1);
    void clearShopCarData() { shopCarData.clear(); }
    bool isShopCarEmpty() const { return shopCarData.empty(); }
    int getShopCarNumber(int config_id) const;
    std::vector<ShopCarRow> getSortShopCarData() const;  // the fewest units first

    struct Cost {
        std::int64_t gold = 0, adorn_coin = 0, pink_diamond = 0;
        int res_level = 0, player_level = 0;  // the highest that anything in the cart asks for
    };
    Cost totalCost() const;
    enum Verdict {
        payable = 0,
        nothingToPay = 1,
        goldShort = 2,
        diamondsShort = 3,
        coinsShort = 4,
        restaurantTooLow = 5,
        diamondsForCoins = 6,  // payable with one diamond for each missing coin
        playerTooLow = 7,
    };
    Verdict isClearShopCar() const;

    // ---- what the map is to show next, for sale or from the warehouse ----
    struct Preview {
        int type = 0;  // a Furniture_Type
        int config_id = 0;
        int level = 1;
        int id = 0;  // 0 for what is on sale
    };
    Preview savePre;
    void setSavePre(const Preview& preview) { savePre = preview; }
    void resetSavePre() { savePre = {}; }

private:
    std::map<int, ShopCarRow> shopCarData;  // by config id; none is empty
    std::map<int, std::vector<const FurnitureRow*>> temeData;
};
inline Shared<FurnitureDataModule> FurnitureData;
