#include <algorithm>
#include <vector>

#include "server/game.h"

namespace {

enum ShopId { DECORATIONS = 1, PET_ITEMS, SKINS, INGREDIENTS, SEASONINGS };
constexpr int MARKET_HOUR = 4;  // when the market has new goods
constexpr int MARKET_GOODS = 10;

bool isMarket(int shop_id) { return shop_id == INGREDIENTS || shop_id == SEASONINGS; }

save::Shop& shopOf(save::Player& player, int shop_id) {
    for (auto& shop : *player.mutable_shops()) {
        if (shop.shop_id() == shop_id) return shop;
    }
    auto& shop = *player.add_shops();
    shop.set_shop_id(shop_id);
    return shop;
}

std::vector<int> goodsOnSale(const Tables& tables, int shop_id) {
    std::vector<int> goods;
    for (const auto& row : tables.st_shop) {
        if (row.number("shop_id") == shop_id) goods.push_back(int(row.number("goods_id")));
    }
    return goods;
}

// The market shows a few of its goods, others every morning.
void drawMarket(Game& game, save::Shop& shop) {
    auto goods = goodsOnSale(game.tables, shop.shop_id());
    shop.clear_goods();
    while (!goods.empty() && shop.goods_size() < MARKET_GOODS) {
        const auto drawn = goods.begin() + game.random(0, int(goods.size()) - 1);
        auto& offer = *shop.add_goods();
        offer.set_goods_id(*drawn);
        offer.set_index(shop.goods_size());
        goods.erase(drawn);
    }
    shop.set_day(game.today(MARKET_HOUR));
}

wire::SGetShopData getShopData(Visit& visit, const wire::CGetShopData& request) {
    const int shop_id = request.shop_id();
    wire::SGetShopData reply;
    reply.set_shop_id(shop_id);
    if (shop_id < DECORATIONS || shop_id > SEASONINGS) return reply;
    auto& shop = shopOf(visit.player, shop_id);
    if (isMarket(shop_id)) {
        if (shop.day() != visit.game.today(MARKET_HOUR)) drawMarket(visit.game, shop);
        *reply.mutable_shop_datas() = shop.goods();
        return reply;
    }
    // The other shops offer all they have; the player's record holds only what was bought.
    for (const int goods_id : goodsOnSale(visit.game.tables, shop_id)) {
        auto& offer = *reply.add_shop_datas();
        offer.set_goods_id(goods_id);
        offer.set_index(goods_id);
        for (const auto& bought : shop.goods()) {
            if (bought.goods_id() == goods_id) offer.set_buy_num(bought.buy_num());
        }
    }
    return reply;
}

}  // namespace

void answerShops(Answers& answers) { answers.add(getShopData); }
