#include <algorithm>
#include <map>
#include <vector>

#include "rules/Days.h"
#include "rules/formulas/Decorations.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Shops.h"
#include "server/activities.h"
#include "server/adorns.h"
#include "server/dice.h"
#include "server/lists.h"
#include "server/props.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/shops_save.pb.h"
#include "server/world.h"

namespace {

constexpr int marketGoods = 10;
constexpr int maxUnits = 9999;  // in one line of a purchase

bool isMarket(int shop_id) { return shop_id == Material_Type || shop_id == Relish_Type; }

// Returns the player's record of a shop. The shop for pets counts only today's purchases, so that it never sells out
// for good.
save::Shop& shopOf(Visit& visit, int shop_id) {
    auto& shop =
        entryFor(*visit.saved<save::Shops>().mutable_shops(), shop_id, &save::Shop::shop_id, &save::Shop::set_shop_id);
    if (shop_id == Toy_Type && shop.day() != visit.game.today()) {
        shop.clear_goods();
        shop.set_day(visit.game.today());
    }
    return shop;
}

std::vector<int> goodsOnSale(const Tables& tables, int shop_id) {
    std::vector<int> goods;
    for (const auto& row : tables.st_shop.find(shop_id)) goods.push_back(row.goods_id);
    return goods;
}

// Puts the goods that an activity advertises on the shelf, in place of some that the player hasn't bought yet.
void putAdvertised(Visit& visit, save::Shop& shop) {
    const auto isAdvertised = [&](int goods_id) { return marketDiscount(visit, shop.shop_id(), goods_id) < 1; };
    auto& shelf = *shop.mutable_goods();
    for (const int goods_id : goodsOnSale(visit.game.tables, shop.shop_id())) {
        if (!isAdvertised(goods_id) || std::ranges::count(shelf, goods_id, &wire::ShopGoodsData::goods_id)) continue;
        const auto place = std::ranges::find_if(
            shelf, [&](const auto& slot) { return !slot.buy_num() && !isAdvertised(slot.goods_id()); });
        if (place != shelf.end()) place->set_goods_id(goods_id);
    }
}

// Draws the few goods that the market shows, anew every morning. Each of the shop's goods has as many lots in the draw
// as its weight.
void drawMarket(Visit& visit, save::Shop& shop) {
    World& game = visit.game;
    std::vector<int> lots;
    for (const auto& row : game.tables.st_shop.find(shop.shop_id()))
        lots.insert(lots.end(), std::max(row.weight, 1), row.goods_id);
    shop.clear_goods();
    while (!lots.empty() && shop.goods_size() < marketGoods) {
        const int drawn = drawOne(game, lots);
        auto& offer = *shop.add_goods();
        offer.set_goods_id(drawn);
        offer.set_index(shop.goods_size());
        std::erase(lots, drawn);
    }
    shop.set_day(game.today(days::marketHour));
}

wire::SGetShopData getShopData(Visit& visit, const wire::CGetShopData& request) {
    const int shop_id = request.shop_id();
    wire::SGetShopData reply;
    reply.set_shop_id(shop_id);
    if (shop_id < Adorn_Type || shop_id > Relish_Type) return reply;
    auto& shop = shopOf(visit, shop_id);
    if (isMarket(shop_id)) {
        if (shop.day() != visit.game.today(days::marketHour)) drawMarket(visit, shop);
        putAdvertised(visit, shop);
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

const ShopRow& goodsRow(const Tables& tables, int shop_id, int goods_id) {
    if (const auto* row = tables.st_shop.find(shop_id, goods_id)) return *row;
    throw Refused{wire::NOT_FOUND};
}

std::int64_t priceNow(Visit& visit, const ShopRow& row) {
    return shops::discounted(row.price, isMarket(row.shop_id) ? marketDiscount(visit, row.shop_id, row.goods_id) : 1);
}

// What the player has bought of the goods in this slot.
wire::ShopGoodsData& slotOf(save::Shop& shop, int index) {
    for (auto& offer : *shop.mutable_goods()) {
        if (offer.index() == index) return offer;
    }
    if (isMarket(shop.shop_id())) throw Refused{wire::NOT_FOUND};
    auto& offer = *shop.add_goods();
    offer.set_goods_id(index);
    offer.set_index(index);
    return offer;
}

// A piece that is bought for a place in the room stands there at once, since the client tells copies apart by their
// places.
void deliverDecoration(Visit& visit, const wire::ShopBuyItem& line, int config_id, wire::SNewAdorn& arrival) {
    const auto& adorns = visit.player.adorns();
    const auto& row = visit.game.tables.st_res_furniture.at(config_id);
    const bool door = row.furniture_type == FURNITURE_DOOR;  // the door in use doesn't count, so a spare is allowed
    const auto owned = std::ranges::count(adorns, config_id, &wire::AdornData::config_id) - door;
    if (!decorations::mayOwn(row, owned + line.buy_num())) throw Refused{wire::LIMIT_REACHED};
    for (int i = 0; i < line.buy_num(); ++i) {
        auto& adorn = newAdorn(visit.player, config_id);
        adorn.set_level(row.start_level);
        if (line.has_m() && line.has_n()) placeAdorn(visit, adorn, line.m(), line.n(), line.direction());
        *arrival.add_adorn_datas() = adorn;
    }
}

// Buys all lines of the request or none. The decorations of all of them come in one message.
wire::SShopping shopping(Visit& visit, const wire::CShopping& request) {
    std::map<int, std::int64_t> prices;  // by currency
    wire::SNewAdorn decorations;
    wire::SShopping reply;
    std::vector<std::pair<const ShopRow*, int>> rewards;
    for (const auto& line : request.buy_items()) {
        if (line.buy_num() < 1 || line.buy_num() > maxUnits) throw Refused{wire::BAD_REQUEST};
        auto& slot = slotOf(shopOf(visit, line.shop_id()), line.index());
        const auto& row = goodsRow(visit.game.tables, line.shop_id(), slot.goods_id());
        const std::int64_t price = priceNow(visit, row);
        if (line.has_goods_id() && (line.goods_id() != row.goods_id || line.price() < price))
            throw Refused{wire::GOODS_CHANGED};
        if (row.res_level > visit.player.restaurant().level() || row.player_level > visit.player.info().level()) {
            throw Refused{wire::LEVEL_TOO_LOW};
        }
        slot.set_buy_num(slot.buy_num() + line.buy_num());
        if (slot.buy_num() > row.times) throw Refused{wire::SOLD_OUT};
        if (isOwnedForEver(visit, row.item_type, row.item_id)) throw Refused{wire::ALREADY_OWNED};
        prices[row.price_type] += price * line.buy_num();
        if (row.item_type == RW_ADORN) {
            deliverDecoration(visit, line, row.item_id, decorations);
        } else {
            rewards.emplace_back(&row, line.buy_num());
        }
        auto& bought = *reply.add_buy_items() = line;
        bought.set_buy_num(slot.buy_num());
    }
    // Moves the player's other pieces at once, since the client may quit before it asks for that: a new checkout, for
    // example, replaces the old one.
    arrangeAdorns(visit, request.cell_adorn_datas());
    for (const auto& [currency, price] : prices) pay(visit, currency, price);
    for (const auto& [row, units] : rewards) {
        const std::int64_t number = row->item_number;
        grant(visit, row->item_type, row->item_id, int(number < 0 ? number : number * units));
    }
    if (decorations.adorn_datas_size()) visit.push(decorations);
    return reply;
}

wire::SRefreshShop refreshShop(Visit& visit, const wire::CRefreshShop& request) {
    if (!isMarket(request.shop_id())) throw Refused{wire::BAD_REQUEST};
    auto& shop = shopOf(visit, request.shop_id());
    // The player mustn't pay to replace the morning's free goods before he has seen them. Older clients don't say what
    // they showed him.
    const auto& seen = request.goods_ids();
    if (shop.day() != visit.game.today(days::marketHour) ||
        (!seen.empty() && !std::ranges::equal(seen, shop.goods(), {}, {}, &wire::ShopGoodsData::goods_id)))
        throw Refused{wire::GOODS_CHANGED};
    pay(visit, PROP_BLUE_DIAMOND_ID, visit.game.tables.constant("shop_update_price"));
    drawMarket(visit, shop);
    putAdvertised(visit, shop);
    wire::SRefreshShop reply;
    reply.set_shop_id(request.shop_id());
    *reply.mutable_shop_data() = shop.goods();
    return reply;
}

const Domain domain("shops", [](Duties& duties) {
    duties.answer(getShopData);
    duties.answer(shopping);
    duties.answer(refreshShop);
});

}  // namespace
