#pragma once

#include <map>
#include <optional>

#include "app/Shared.h"

namespace wire {
class ShopBuyItem;
class ShopGoodsData;
}  // namespace wire
struct ShopRow;

// One slot of a shop's offer.
struct ShopGoods {
    int goods_id = 0;  // its row of st_shop, within the shop
    int index = 0;     // the slot, by which it is bought
    int buy_num = 0;   // bought so far
};

// What the five shops offer, as the server last told. Shops go by Shop_Type.
class ShopDataModule {
public:
    using Offer = std::map<int, ShopGoods>;  // by slot
    // Empty until the shop's goods have arrived.
    const Offer& offerOf(int shop_id) const;
    // Of two slots with the same goods the later one. Decorations are asked of FurnitureData.
    const ShopGoods* getShopData(int shop_id, int goods_id) const;

    bool isCanBuyShop(int shop_id, int goods_id, int count) const;
    int shopReMainBuyNum(int shop_id, int goods_id, int bought) const;
    // By the slot's own count, unless one is given.
    int shopReMainBuyNumByIndex(int shop_id, int goods_id, int index, std::optional<int> bought = {}) const;

    // The goods that sell an item, in whichever shop.
    const ShopRow* getShopDataForItemId(int item_id);

    // Slots that are not named keep their goods. Goods that no table knows are left out.
    template <class Records>
    void addShopData(int shop_id, const Records& records) {
        for (const auto& record : records) file(shop_id, record);
    }
    template <class Records>
    void refreshShopData(int shop_id, const Records& records) {
        shopIndexData.erase(shop_id);
        addShopData(shop_id, records);
    }
    // The lines of a granted purchase, each with its slot's new count.
    template <class Lines>
    void changeShopData(const Lines& lines) {
        for (const auto& line : lines) count(line);
    }

    bool marketRedPoint = true;  // until the player has looked at the goods
    // The market has new goods.
    void updateDay();

private:
    void file(int shop_id, const wire::ShopGoodsData& record);
    void count(const wire::ShopBuyItem& line);
    void initShopItemIdData();

    std::map<int, Offer> shopIndexData;
    std::map<int, const ShopRow*> shopItemIdData;  // by item, once it has been asked for
    Offer nothing;
};
inline Shared<ShopDataModule> ShopData;
