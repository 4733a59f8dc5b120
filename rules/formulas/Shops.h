#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <vector>

#include "rules/Days.h"
#include "rules/Ids.h"
#include "rules/Reward.h"
#include "rules/tables/ItemRows.h"
#include "rules/tables/ShopRows.h"

namespace shops {

// How often goods or a pack can still be bought.
inline int remaining(int times, int bought) { return std::max(times - bought, 0); }

// The price after a discount, rounded down: 0.8 stands for four fifths of it. The tiny addend keeps 0.29 of 100 at 29.
inline std::int64_t discounted(int price, double discount) {
    return static_cast<std::int64_t>(price * discount + 1e-6);
}

// The discount as it is advertised, in percent. The price may be a little lower still, as it is rounded down.
inline int percentOff(double discount) { return static_cast<int>(std::lround(100 * (1 - discount))); }

// Days that a material of the markets can be used; nothing for one that is for ever.
inline std::optional<int> usableDays(const ShopRow& goods) {
    if (goods.item_number < 0) return std::nullopt;
    return static_cast<int>(goods.item_number / secondsADay);
}

// Finds a gift pack by its shop and id. `packs` is ConfigData->st_mall.
template <class Packs>
const MallRow* findPack(const Packs& packs, int shop_id, int gift_id) {
    for (const MallRow& pack : packs)
        if (pack.shop_id == shop_id && pack.gift_id == gift_id) return &pack;
    return nullptr;
}

// What a gift pack holds, without its empty places.
inline std::vector<Reward> contents(const MallRow& pack) {
    std::vector<Reward> items = {
        {pack.item_type1, pack.item_id1, pack.item_number1}, {pack.item_type2, pack.item_id2, pack.item_number2},
        {pack.item_type3, pack.item_id3, pack.item_number3}, {pack.item_type4, pack.item_id4, pack.item_number4},
        {pack.item_type5, pack.item_id5, pack.item_number5},
    };
    std::erase_if(items, [](const Reward& item) { return item.reward_type == 0; });
    return items;
}
// Whether a pack is a card. Cards give something every day, and are sold again when their days are over.
inline bool isCard(const MallRow& pack) { return pack.dailyItem_type1 != 0; }
inline Reward dailyItem(const MallRow& card) { return {card.dailyItem_type1, card.dailyItem_id1, card.dailyItem_num1}; }

inline constexpr int monthCard = 3001, weekCard = 3002;     // gift packs
inline constexpr int monthCardDays = 30, weekCardDays = 7;  // the day of the purchase is the first
enum Limit { daily = 1, once = 2, byCard = 3 };             // a pack's times_type; a card is sold again when it ends

inline int currencyOf(const MallRow& pack) {
    constexpr int currencies[] = {PROP_GOLD_ID, PROP_PINK_DIAMOND_ID, PROP_BLUE_DIAMOND_ID, PROP_FRIEND_POINT};
    return currencies[std::clamp(pack.shop_id, 1, 4) - 1];
}

// Whether an item can be opened: a gift box or a recipe book. These wait in the warehouse.
inline bool isOpenable(const PropRow& prop) { return prop.use_type == GIFT_PACK || prop.use_type == RECIPE_BOOK; }

// Whether a product that costs money is a card or a pack. The others are diamonds.
inline bool isPack(const PayRow& product) { return product.config_id > 100; }

// How much a purchase counts where payments are added up: the diamonds that its price buys. `products` is st_pay.
template <class Products>
int diamondsPaidFor(const Products& products, const PayRow& bought) {
    for (const PayRow& product : products)
        if (!isPack(product) && product.money == bought.money) return product.base_diamond;
    return bought.base_diamond;
}

// Extra diamonds for a product that was bought `boughtBefore` times before: firstBonus() is only what the first
// purchase adds, bonusDiamonds() is all of them.
inline int firstBonus(const PayRow& product, int boughtBefore) {
    return boughtBefore == 0 ? product.first_add_diamond : 0;
}
inline int bonusDiamonds(const PayRow& product, int boughtBefore) {
    return product.add_diamond + firstBonus(product, boughtBefore);
}

}  // namespace shops
