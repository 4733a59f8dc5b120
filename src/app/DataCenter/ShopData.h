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

// What the five shops offer, as last received from the server. Shops are identified by their Shop_Type.
class ShopDataModule {
public:
    using Offer = std::map<int, ShopGoods>;  // by slot
    // Empty until the shop's goods have arrived.
    const Offer& offerOf(int shop_id) const;
    // Finds goods in a shop's offer. If two slots have the same goods, returns the later one. Null for decorations,
    // which FurnitureData finds.
    const ShopGoods* getShopData(int shop_id, int goods_id) const;

    bool isCanBuyShop(int shop_id, int goods_id, int count) const;
    int shopReMainBuyNum(int shop_id, int goods_id, int bought) const;
    // How often the goods in a slot can still be bought. Goes by the slot's own count of purchases, unless `bought` is
    // given.
    int shopReMainBuyNumByIndex(int shop_id, int goods_id, int index, std::optional<int> bought = {}) const;

    // Finds the row of st_shop that sells this item, in whichever shop.
    const ShopRow* getShopDataForItemId(int item_id);

    // Updates a shop's offer. Slots that the records don't name keep their goods. Goods that no table knows are left
    // out.
    template <class Records>
    void addShopData(int shop_id, const Records& records) {
        for (const auto& record : records) file(shop_id, record);
    }
    template <class Records>
    void refreshShopData(int shop_id, const Records& records) {
        shopIndexData.erase(shop_id);
        addShopData(shop_id, records);
    }
    // Takes the lines of a granted purchase, each with its slot's new count.
    template <class Lines>
    void changeShopData(const Lines& lines) {
        for (const auto& line : lines) count(line);
    }

    bool marketRedPoint = true;  // until the player has looked at the goods
    // Call when the market has new goods. Drops the old ones.
    void updateDay();

private:
    void file(int shop_id, const wire::ShopGoodsData& record);
    void count(const wire::ShopBuyItem& line);
    void initShopItemIdData();

    std::map<int, Offer> shopIndexData;
    std::map<int, const ShopRow*> shopItemIdData;  // by item; filled when it is first needed
    Offer nothing;
};
inline Shared<ShopDataModule> ShopData;
