#include "app/DataCenter/ShopData.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PropData.h"
#include "rules/Ids.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

const ShopDataModule::Offer& ShopDataModule::offerOf(int shop_id) const {
    const auto shop = shopIndexData.find(shop_id);
    return shop == shopIndexData.end() ? nothing : shop->second;
}

const ShopGoods* ShopDataModule::getShopData(int shop_id, int goods_id) const {
    const ShopRow* row = ConfigData->st_shop.find(shop_id, goods_id);
    if (!row || row->item_type == RW_ADORN) return nullptr;
    const ShopGoods* latest = nullptr;
    for (const auto& [index, goods] : offerOf(shop_id)) {
        if (goods.goods_id == goods_id) latest = &goods;
    }
    return latest;
}

bool ShopDataModule::isCanBuyShop(int shop_id, int goods_id, int count) const {
    const ShopRow* row = ConfigData->st_shop.find(shop_id, goods_id);
    return row && PropData->getPropNums(row->price_type) >= std::int64_t{row->price} * count;
}

int ShopDataModule::shopReMainBuyNum(int shop_id, int goods_id, int bought) const {
    const ShopRow* row = ConfigData->st_shop.find(shop_id, goods_id);
    return row ? shops::remaining(row->times, bought) : 0;
}

int ShopDataModule::shopReMainBuyNumByIndex(int shop_id, int goods_id, int index, std::optional<int> bought) const {
    if (bought) return shopReMainBuyNum(shop_id, goods_id, *bought);
    const Offer& offer = offerOf(shop_id);
    const auto slot = offer.find(index);
    return slot == offer.end() ? 0 : shopReMainBuyNum(shop_id, goods_id, slot->second.buy_num);
}

const ShopRow* ShopDataModule::getShopDataForItemId(int item_id) {
    if (shopItemIdData.empty()) initShopItemIdData();
    const auto row = shopItemIdData.find(item_id);
    return row == shopItemIdData.end() ? nullptr : row->second;
}

void ShopDataModule::initShopItemIdData() {
    for (const ShopRow& row : ConfigData->st_shop) shopItemIdData[row.item_id] = &row;
}

void ShopDataModule::file(int shop_id, const wire::ShopGoodsData& record) {
    const ShopRow* row = ConfigData->st_shop.find(shop_id, record.goods_id());
    if (!row) return;
    Offer& offer = shopIndexData[shop_id];
    // A market may offer the same goods in two slots, but a decoration has only one.
    if (row->item_type == RW_ADORN)
        std::erase_if(offer, [&](const auto& slot) { return slot.second.goods_id == record.goods_id(); });
    offer[record.index()] = {record.goods_id(), record.index(), record.buy_num()};
}

void ShopDataModule::count(const wire::ShopBuyItem& line) {
    if (offerOf(line.shop_id()).contains(line.index()))
        shopIndexData[line.shop_id()][line.index()].buy_num = line.buy_num();
}

void ShopDataModule::updateDay() {
    shopIndexData.erase(Material_Type);
    shopIndexData.erase(Relish_Type);
    marketRedPoint = true;
}
