// The gift shop: packs, and the week and month cards.
#include "server/gifts.h"

#include <algorithm>

#include "engine/Strings.h"
#include "rules/formulas/Shops.h"
#include "server/gifts_save.pb.h"
#include "server/mails.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"
#include "shop.pb.h"

namespace {

constexpr int daysOfWarning = 3;  // before a card runs out

int periodOf(const World& game, const MallRow& pack) { return pack.times_type == shops::daily ? game.today() : 0; }

// How often the player has bought the pack, counted in the period of its limit.
save::GiftPacks::Bought& boughtOf(Visit& visit, const MallRow& pack) {
    auto& all = *visit.saved<save::GiftPacks>().mutable_bought();
    const auto known = std::ranges::find_if(
        all, [&](const auto& bought) { return bought.shop_id() == pack.shop_id && bought.gift_id() == pack.gift_id; });
    auto& bought = known == all.end() ? *all.Add() : *known;
    const int period = periodOf(visit.game, pack);
    if (bought.period() != period) bought.clear_count();
    bought.set_shop_id(pack.shop_id);
    bought.set_gift_id(pack.gift_id);
    bought.set_period(period);
    return bought;
}

wire::SGetMallInfo getMallInfo(Visit& visit, const wire::CGetMallInfo&) {
    wire::SGetMallInfo reply;
    for (const auto& bought : visit.saved<save::GiftPacks>().bought()) {
        const MallRow* pack = shops::findPack(visit.game.tables.st_mall, bought.shop_id(), bought.gift_id());
        if (!pack || bought.period() != periodOf(visit.game, *pack)) continue;
        auto& info = *reply.add_mall_infos();
        info.set_shop_id(bought.shop_id());
        info.set_gift_id(bought.gift_id());
        info.set_buy_num(bought.count());
    }
    return reply;
}

void buyCard(Visit& visit, const MallRow& pack) {
    const bool weekly = pack.gift_id == shops::weekCard;
    if (!weekly && pack.gift_id != shops::monthCard) throw Refused{wire::NOT_OPEN};
    auto& packs = visit.saved<save::GiftPacks>();
    save::Card& card = weekly ? *packs.mutable_week_card() : *packs.mutable_month_card();
    if (daysLeft(visit, card) > 0) throw Refused{wire::ALREADY_OWNED};
    card.set_weekly(weekly);
    extendCard(visit, card, weekly ? shops::weekCardDays : shops::monthCardDays,
               reward(pack.dailyItem_type1, pack.dailyItem_id1, pack.dailyItem_num1));
}

wire::SBuyMall buyMall(Visit& visit, const wire::CBuyMall& request) {
    const MallRow* pack = shops::findPack(visit.game.tables.st_mall, request.shop_id(), request.gift_id());
    if (!pack) throw Refused{wire::NOT_FOUND};
    if (pack->res_level > visit.player.restaurant().level() || pack->player_level > visit.player.info().level())
        throw Refused{wire::LEVEL_TOO_LOW};
    auto& bought = boughtOf(visit, *pack);
    if (shops::isCard(*pack))
        buyCard(visit, *pack);
    else if (bought.count() >= pack->times)
        throw Refused{wire::SOLD_OUT};
    bought.set_count(bought.count() + 1);
    pay(visit, shops::currencyOf(*pack), pack->price);
    for (const Reward& item : shops::contents(*pack)) grant(visit, reward(item));
    return {};
}

void payCards(Visit& visit, const happened::NewDay&) {
    auto& packs = visit.saved<save::GiftPacks>();
    if (packs.has_month_card()) payCard(visit, *packs.mutable_month_card());
    if (packs.has_week_card()) payCard(visit, *packs.mutable_week_card());
}

// Tells the client how many days the cards have left. A card has 0 on its last day, and is sold again then.
void tellOfCards(Visit& visit, const happened::LoggedIn&) {
    const auto& packs = visit.saved<save::GiftPacks>();
    visit.player.mutable_info()->set_month_card(daysLeft(visit, packs.month_card()));
    visit.player.mutable_info()->set_week_card(daysLeft(visit, packs.week_card()));
}

const Domain domain("gifts", [](Duties& duties) {
    duties.answer(getMallInfo);
    duties.answer(buyMall);
    duties.hear(payCards);
    duties.hear(tellOfCards);
});

}  // namespace

int daysLeft(const Visit& visit, const save::Card& card) { return std::max(card.last_day() - visit.game.today(), 0); }

void extendCard(Visit& visit, save::Card& card, int days, const wire::RewardItemData& daily) {
    payCard(visit, card);  // what it owes so far
    if (daysLeft(visit, card) == 0) {
        card.set_paid_day(visit.game.today() - 1);
        card.set_last_day(card.paid_day());
    }
    card.set_last_day(card.last_day() + days);
    *card.mutable_daily() = daily;
    payCard(visit, card);
}

void payCard(Visit& visit, save::Card& card) {
    // If the player was away for longer than `longestAway`, or was last paid in the future, the server's clock was
    // wrong. His card then goes on from today.
    constexpr int longestAway = 2 * shops::monthCardDays;
    if (const int away = visit.game.today() - card.paid_day(); away < 0 || away > longestAway) {
        const int leap = away - (away > 0);
        card.set_paid_day(card.paid_day() + leap);
        card.set_last_day(card.last_day() + leap);
    }
    const int days = std::min(visit.game.today(), card.last_day()) - card.paid_day();
    if (days <= 0) return;
    card.set_paid_day(card.paid_day() + days);
    const std::string kind = card.weekly() ? "week_card_" : "month_card_";
    const Tables& tables = visit.game.tables;
    const int left = daysLeft(visit, card);
    const std::string words = left > daysOfWarning ? visit.game.say("오늘의 카드 선물이에요. 카드는 %d일 남았어요.")
                                                   : tables.text(kind + "context");
    wire::RewardItemData owed = card.daily();
    owed.set_number(owed.number() * days);
    sendMail(visit, {tables.text(kind + "title"), engine::formatText(words, left), {owed}});
}
