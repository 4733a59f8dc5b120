#include "../Screens.h"
#include "app/DataCenter/ShopData.h"
#include "app/Market/MarketScene.h"
#include "rules/Ids.h"
#include "shop.pb.h"

namespace {

const Screens market{
    {"MarketScene",
     [] {
         std::vector<wire::ShopGoodsData> offer(10);
         for (int slot = 0; slot < 10; ++slot) {
             offer[slot].set_goods_id(4001 + slot * 3 % 14);
             offer[slot].set_index(slot + 1);
             offer[slot].set_buy_num(slot == 2);
         }
         ShopData->refreshShopData(Material_Type, offer);
         ScreenLayer::open<MarketScene>();
     }},
};

}  // namespace
