// Purchases with money, and the bonus for the first of them.
#include "server/payments.h"

#include <algorithm>
#include <set>
#include <unordered_map>

#include "engine/Strings.h"
#include "rules/formulas/Orders.h"
#include "rules/formulas/Shops.h"
#include "server/edition.h"
#include "server/gifts.h"
#include "server/gifts_save.pb.h"
#include "server/mails.h"
#include "server/rewards.h"
#include "server/world.h"
#include "shop.pb.h"

namespace {

using DeliveredOrder = save::Purchases::Order;

constexpr std::size_t longestOrderId = 256;  // bytes

// How many seconds the order has waited for the store. Its id ends with the time at which it was made. An order without
// a time, or with one from a wrong clock, counts as made now.
std::int64_t waitOf(const World& game, const std::string& order_id) {
    const auto made = engine::parseNumber(std::string_view(order_id).substr(order_id.rfind('_') + 1));
    const double waited = static_cast<double>(game.now()) - made.value_or(0);
    return waited > 0 && waited <= longestConfirmation ? static_cast<std::int64_t>(waited) : 0;
}

wire::PayData recordOf(Visit& visit, int product_id) {
    const auto& purchases = visit.saved<save::Purchases>();
    wire::PayData record;
    record.set_product_id(product_id);
    record.set_times(int(std::ranges::count(purchases.orders(), product_id, &DeliveredOrder::product_id)));
    if (const PayRow* product = visit.game.tables.st_pay.find(product_id); product && product->special_month > 0) {
        record.set_month_card_day(daysLeft(visit, purchases.month_card()));
        record.set_is_got(purchases.month_card().paid_day() == visit.game.today());
    }
    return record;
}

// Adds to the player's charge, which counts the diamonds that he has paid for, without any bonus.
void addCharge(Visit& visit, int diamonds) {
    auto& info = *visit.player.mutable_info();
    info.set_charge(info.charge() + diamonds);
    for (const VipRow& level : visit.game.tables.st_vip) {
        if (level.money <= info.charge()) visit.player.mutable_vip()->set_vip_level(level.vip_level);
    }
}

// Japan's screens neither announce the bonus of a first purchase nor have a page for its reward.
bool thanksByMail() { return servedEdition().firstPurchaseByMail; }

void thankByMail(Visit& visit, const PayRow& product, int boughtBefore) {
    if (boughtBefore == 0 && product.first_add_diamond)
        sendMail(visit, {"첫 구매 덤이 왔어요",
                         "이 상품을 처음 사 주셔서 다이아를 한 번 더 담았어요. 덤은 상품마다 한 번씩이에요.",
                         {reward(RW_PROP, PROP_PINK_DIAMOND_ID, product.first_add_diamond)}});
    auto& purchases = visit.saved<save::Purchases>();
    if (purchases.first_reward()) return;
    purchases.set_first_reward(true);
    sendMail(visit, {"첫 충전 선물이 왔어요", "처음 충전해 주신 사장님께 드리는 선물이에요. 고마워요!",
                     rewardsOf(visit, visit.game.tables.constant("first_pay_reward"))});
}

// Whether the client is running: it then sends something every ten seconds. A client that sleeps behind the store's
// screen may never wake up.
bool isAwake(const Visit& visit) {
    constexpr int longestSilence = 15;
    return visit.peer && visit.game.now() - visit.session->heard_at <= longestSilence;
}

// The store may confirm a payment long after the game was closed, so the next login brings a letter about it. A player
// whose game only slept needs none: when he came back to it, he saw what had arrived.
void tellWhoWasAway(Visit& visit, const happened::LoggedIn&) {
    for (DeliveredOrder& order : *visit.saved<save::Purchases>().mutable_orders()) {
        const std::int64_t since = order.unseen_since();
        order.clear_unseen_since();
        const PayRow* product = visit.game.tables.st_pay.find(order.product_id());
        if (!since || visit.player.seen_at() > since || !product) continue;
        sendMail(visit, {"결제하신 상품이 도착했어요",
                         engine::formatText(
                             visit.game.say("자리를 비우신 사이에 도착해서 잘 넣어 두었어요. 고마워요!\n상품: %s"),
                             product->name)});
    }
}

// The client learns of the diamonds only from SPaySuccess, which comes last: from their new total, it works out how
// many were gained.
void deliver(Visit& visit, const PayRow& product, int boughtBefore, std::int64_t waited) {
    if (product.special_month > 0) {
        extendCard(visit, *visit.saved<save::Purchases>().mutable_month_card(), shops::monthCardDays,
                   reward(RW_PROP, PROP_PINK_DIAMOND_ID, product.special_month));
    }
    if (product.reward_id) grantGroup(visit, product.reward_id);
    auto& info = *visit.player.mutable_info();
    const int bonus = shops::bonusDiamonds(product, thanksByMail() ? std::max(boughtBefore, 1) : boughtBefore);
    info.set_pink_diamond(info.pink_diamond() + product.base_diamond + bonus);
    if (thanksByMail()) thankByMail(visit, product, boughtBefore);
    const int paid = shops::diamondsPaidFor(visit.game.tables.st_pay, product);
    addCharge(visit, paid);
    visit.tell(happened::Paid{product.config_id, product.money, paid, waited});

    wire::SPaySuccess success;
    success.set_diamond(info.pink_diamond());
    success.set_vip_level(visit.player.vip().vip_level());
    success.set_charge(info.charge());
    *success.mutable_pay_data() = recordOf(visit, product.config_id);
    visit.push(success);
}

std::optional<int> buyerOf(const World& game, const Order& order) {
    const std::vector<int> players = game.players.ofUser(order.server_id, order.user_id);
    if (players.size() == 1) return players.front();
    const std::string beginning = orders::beginningOf(order.server_id, order.user_id);
    const auto buyer = std::ranges::find_if(
        players, [&](int player_id) { return orders::isOf(player_id, order.order_id, beginning); });
    return buyer == players.end() ? std::nullopt : std::optional(*buyer);
}

// The product of each order that was delivered so far, to any player. Looking at the buyer's orders isn't enough:
// before the store repeats an order, another restaurant may have taken the place of his on the device.
struct Delivered : std::unordered_map<std::string, int> {
    explicit Delivered(const Players& players) {
        for (const int player_id : players.ids()) {
            const auto purchases = players.saved<save::Purchases>(player_id);
            for (const DeliveredOrder& order : purchases.orders()) emplace(order.order_id(), order.product_id());
        }
    }
};

Receipt book(Transaction& transaction, const Order& order) {
    World& game = transaction.game;
    auto& delivered = game.passing<std::optional<Delivered>>();
    if (!delivered) delivered.emplace(game.players);
    const auto known = delivered->find(order.order_id);
    const bool isKnown = known != delivered->end();
    if (isKnown && known->second == order.product_id) return {true, ""};
    const auto player_id = buyerOf(game, order);
    const PayRow* product = game.tables.st_pay.find(order.product_id);
    if (!player_id) return {false, "계정을 찾지 못했어요."};
    if (!product) return {false, "팔지 않는 상품이에요."};
    if (isKnown || order.order_id.empty() || order.order_id.size() > longestOrderId)
        return {false, "주문 번호가 잘못됐어요."};

    Visit& visit = transaction.visit(*player_id);
    const int boughtBefore = recordOf(visit, order.product_id).times();
    DeliveredOrder& booked = *visit.saved<save::Purchases>().add_orders();
    booked.set_order_id(order.order_id);
    booked.set_product_id(order.product_id);
    if (!isAwake(visit)) booked.set_unseen_since(game.now());
    deliver(visit, *product, boughtBefore, waitOf(game, order.order_id));
    transaction.mustLast();
    transaction.onceStored([&delivered, order] { delivered->emplace(order.order_id, order.product_id); });
    return {true, ""};
}

wire::SPayData payData(Visit& visit, const wire::CPayData&) {
    const auto& purchases = visit.saved<save::Purchases>();
    std::set<int> products;
    for (const DeliveredOrder& order : purchases.orders()) products.insert(order.product_id());
    wire::SPayData reply;
    for (const int product_id : products) *reply.add_pay_datas() = recordOf(visit, product_id);
    reply.set_is_first_pay_reward(purchases.first_reward());
    return reply;
}

wire::SFetchFirstPayReward fetchFirstPayReward(Visit& visit, const wire::CFetchFirstPayReward&) {
    auto& purchases = visit.saved<save::Purchases>();
    if (purchases.orders().empty()) throw Refused{wire::NOT_FINISHED};
    if (purchases.first_reward()) throw Refused{wire::ALREADY_DONE};
    purchases.set_first_reward(true);
    grantGroup(visit, visit.game.tables.constant("first_pay_reward"));
    return {};
}

void payMonthCard(Visit& visit, const happened::NewDay&) {
    auto& purchases = visit.saved<save::Purchases>();
    if (purchases.has_month_card()) payCard(visit, *purchases.mutable_month_card());
}

const Domain domain("payments", [](Duties& duties) {
    duties.answer(payData);
    duties.answer(fetchFirstPayReward);
    duties.hear(payMonthCard);
    duties.hear(tellWhoWasAway);
});

}  // namespace

std::optional<Receipt> bookOrder(World& game, const Order& order) {
    Receipt receipt;
    if (!game.happen([&](Transaction& transaction) { receipt = book(transaction, order); })) return {};
    return receipt;
}
