// What activities count, sell and pay: tiers of payments and of spending, offers, exchanges, the new player's pack.
#include "server/activity_progress.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <utility>

#include "activity.pb.h"
#include "rules/Days.h"
#include "server/activities.h"
#include "server/lists.h"
#include "server/mails.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

using Tier = ActivityFile::Tier;

bool isWatched(Visit& visit, int active_id) {
    return std::ranges::count(visit.passing<save::Watched>().ids(), active_id) > 0;
}

void tellWatcher(Visit& visit, const auto& news) {
    if (isWatched(visit, news.active_id())) visit.push(news);
}

const Activity& running(Visit& visit, int active_id, int type) {
    for (const Activity& activity : runningActivities(visit)) {
        if (activity.id == active_id && activity.type == type) return activity;
    }
    throw Refused{wire::NOT_OPEN};
}

// The activity in which the player claims a reward. Refuses if it has ended, as unclaimed rewards then come by mail.
const Activity& claimedIn(Visit& visit, int active_id, int type) {
    const auto activity = visit.game.activities.withId(active_id);
    if (activity && activity->type == type && activity->file.endTime() <= visit.game.now())
        throw Refused{wire::PRIZE_MAILED};
    return running(visit, active_id, type);
}

void grantAll(Visit& visit, const std::vector<Reward>& rewards) {
    for (const Reward& item : rewards) grant(visit, reward(item));
}

// Refuses to sell rewards if the player already has all of them for ever.
void refuseKnown(const Visit& visit, const std::vector<Reward>& rewards) {
    if (std::ranges::all_of(rewards,
                            [&](const Reward& item) { return isOwnedForEver(visit, item.reward_type, item.item_id); }))
        throw Refused{wire::ALREADY_OWNED};
}

void takeOne(save::ActivityProgress::Row& row, int limit, wire::error_message refusal) {
    if (row.taken() >= limit) throw Refused{refusal};
    row.set_taken(row.taken() + 1);
}

// ---- tiers ----

void describe(wire::DestData& record, const save::ActivityProgress::Row& row) {
    record.set_id(row.id());
    record.set_is_get(row.taken());
    record.set_cur_num(row.earned());
}

template <class Reply, class Request, int type>
Reply getTiers(Visit& visit, const Request& request) {
    const Activity& activity = running(visit, request.active_id(), type);
    if (!isWatched(visit, activity.id)) visit.passing<save::Watched>().add_ids(activity.id);
    auto& progress = progressOf(visit, activity.id);
    Reply reply;
    for (const Tier& tier : activity.file.tiers) describe(*reply.add_dest_data(), rowOf(progress, tier.threshold));
    if constexpr (type != SINGLE_PAY) reply.set_cur_num(progress.total());
    return reply;
}

// How often the tier's reward can be claimed now.
int claimsLeft(const Activity& activity, const Tier& tier, save::ActivityProgress& progress) {
    const auto& row = rowOf(progress, tier.threshold);
    const int earned = activity.type == SINGLE_PAY ? row.earned() : progress.total() >= tier.threshold;
    return std::max(std::min(earned, tier.times) - row.taken(), 0);
}

void claimTier(Visit& visit, const Activity& activity, int threshold) {
    const auto tier = std::ranges::find(activity.file.tiers, threshold, &Tier::threshold);
    if (tier == activity.file.tiers.end()) throw Refused{wire::NOT_FOUND};
    auto& progress = progressOf(visit, activity.id);
    const bool earned = claimsLeft(activity, *tier, progress) > 0;
    takeOne(rowOf(progress, threshold), tier->times, wire::ALREADY_DONE);
    if (!earned) throw Refused{wire::NOT_FINISHED};
    grantAll(visit, tier->reward);
}

template <class Reply, class Request, int type>
Reply claimTotal(Visit& visit, const Request& request) {
    claimTier(visit, claimedIn(visit, request.active_id(), type), request.num());
    return {};
}

wire::SGiveOnePayReward claimOnePay(Visit& visit, const wire::CGiveOnePayReward& request) {
    claimTier(visit, claimedIn(visit, request.active_id(), SINGLE_PAY), request.id());
    return {};
}

template <class News>
void addToTotal(Visit& visit, const Activity& activity, std::int64_t amount) {
    auto& progress = progressOf(visit, activity.id);
    progress.set_total(progress.total() + amount);
    News news;
    news.set_active_id(activity.id);
    news.set_cur_num(progress.total());
    tellWatcher(visit, news);
}

void countOnePay(Visit& visit, const Activity& activity, int size) {
    if (!std::ranges::count(activity.file.tiers, size, &Tier::threshold)) return;
    auto& row = rowOf(progressOf(visit, activity.id), size);
    row.set_earned(row.earned() + 1);
    wire::SUpdateOnePay news;
    news.set_active_id(activity.id);
    describe(*news.add_dest_datas(), row);
    tellWatcher(visit, news);
}

void countSpending(Visit& visit, const happened::Spent& spent) {
    for (const Activity& activity : runningActivities(visit)) {
        if (activity.type == TOTAL_CONSUME && activity.file.costType.value_or(PROP_PINK_DIAMOND_ID) == spent.prop_id)
            addToTotal<wire::SUpdateConsume>(visit, activity, spent.amount);
    }
}

// ---- offers and exchanges ----

wire::SGetShopOddsInfo getOffers(Visit& visit, const wire::CGetShopOddsInfo&) {
    wire::SGetShopOddsInfo reply;
    for (const Activity& activity : runningActivities(visit)) {
        for (const auto& goods : activity.file.goods)
            describe(*reply.add_dest_datas(), rowOf(progressOf(visit, activity.id), goods.goodsID));
    }
    return reply;
}

wire::SBuyShopOddsItem buyOffer(Visit& visit, const wire::CBuyShopOddsItem& request) {
    for (const Activity& activity : runningActivities(visit)) {
        for (const auto& goods : activity.file.goods) {
            if (goods.goodsID != request.id() || visit.game.now() >= goods.goodsEndTime) continue;
            if (request.has_price() && request.price() < goods.diamond) throw Refused{wire::GOODS_CHANGED};
            takeOne(rowOf(progressOf(visit, activity.id), goods.goodsID), goods.limit, wire::SOLD_OUT);
            refuseKnown(visit, goods.rewards);
            pay(visit, PROP_PINK_DIAMOND_ID, goods.diamond);
            grantAll(visit, goods.rewards);
            return {};
        }
    }
    throw Refused{wire::NOT_OPEN};
}

wire::SGetDealerItemInfo getExchanges(Visit& visit, const wire::CGetDealerItemInfo&) {
    wire::SGetDealerItemInfo reply;
    for (const Activity& activity : runningActivities(visit)) {
        for (const auto& row : activity.file.exchanges) {
            auto& used = *reply.add_dealer_item_datas();
            used.set_id(row.Id);
            used.set_num(rowOf(progressOf(visit, activity.id), row.Id).taken());
        }
    }
    return reply;
}

wire::SDealerItem exchange(Visit& visit, const wire::CDealerItem& request) {
    for (const Activity& activity : runningActivities(visit)) {
        for (const auto& row : activity.file.exchanges) {
            if (row.Id != request.id()) continue;
            if (request.costs_size() && !std::ranges::equal(request.costs(), row.costs, {}, {}, &Reward::number))
                throw Refused{wire::GOODS_CHANGED};
            takeOne(rowOf(progressOf(visit, activity.id), row.Id), row.limitNum, wire::LIMIT_REACHED);
            refuseKnown(visit, {row.reward});
            for (const Reward& cost : row.costs) pay(visit, cost.item_id, cost.number);
            grantAll(visit, {row.reward});
            return {};
        }
    }
    throw Refused{wire::NOT_OPEN};
}

// ---- the new player's pack, and the rebate for the beta ----

wire::SGetResidentPayInfo getPack(Visit& visit, const wire::CGetResidentPayInfo&) {
    const auto& saved = visit.saved<save::Activities>();
    wire::SGetResidentPayInfo reply;
    *reply.mutable_rewards() = saved.pack_tiers();
    reply.set_charge(saved.pack_charge());
    return reply;
}

wire::SGiveResidentPayReward claimPack(Visit& visit, const wire::CGiveResidentPayReward& request) {
    auto& saved = visit.saved<save::Activities>();
    const auto* tier = visit.game.tables.st_activity_pay.find(request.id());
    if (!tier) throw Refused{wire::NOT_FOUND};
    if (std::ranges::count(saved.pack_tiers(), request.id())) throw Refused{wire::ALREADY_DONE};
    if (saved.pack_charge() < tier->diamond) throw Refused{wire::NOT_FINISHED};
    saved.add_pack_tiers(request.id());
    grantGroup(visit, tier->reward_id);
    wire::SGiveResidentPayReward reply;
    reply.set_id(request.id());
    return reply;
}

// The amount that the player paid in the beta. Whoever runs the server lists these amounts in the data folder, as
// {"<player id>": amount}. Without that file nobody has paid.
int paidInBeta(const Visit& visit) {
    std::ifstream file(visit.game.settings.data / "beta_payments.json");
    if (!file) return 0;
    return std::max(nlohmann::json::parse(file).value(std::to_string(visit.player_id), 0), 0);
}

wire::SGetUUIDPayInfo getRebate(Visit& visit, const wire::CGetUUIDPayInfo&) {
    const auto& saved = visit.saved<save::Activities>();
    wire::SGetUUIDPayInfo reply;
    reply.set_num(paidInBeta(visit));
    reply.set_give_uuid_pay(saved.rebate_taken());
    return reply;
}

wire::SGiveUUIDPay claimRebate(Visit& visit, const wire::CGiveUUIDPay&) {
    auto& saved = visit.saved<save::Activities>();
    if (saved.rebate_taken()) throw Refused{wire::ALREADY_DONE};
    const int paid = paidInBeta(visit);
    if (!paid) throw Refused{wire::NOT_FINISHED};
    saved.set_rebate_taken(true);
    give(visit, PROP_PINK_DIAMOND_ID, std::int64_t{rebateDiamonds} * paid);
    return {};
}

// ---- payments ----

void countIn(Visit& visit, const Activity& activity, const happened::Paid& paid) {
    if (activity.type == SINGLE_PAY)
        countOnePay(visit, activity, visit.game.tables.st_pay.at(paid.product_id).base_diamond);
    if (activity.type == TOTAL_PAY) addToTotal<wire::SUpdateAddPay>(visit, activity, paid.diamonds);
}

// Counts the payment in activities that have ended since it was made: the player paid in time, though the store
// confirmed it late. Returns the types of these activities.
std::set<int> countInEnded(Visit& visit, const happened::Paid& paid) {
    const std::int64_t now = visit.game.now();
    std::set<int> kinds;
    for (const Activity& activity : visit.game.activities.runningAt(now - paid.waited)) {
        if (activity.file.runsAt(now) || !countsPayments(activity)) continue;
        auto& progress = progressOf(visit, activity.id);
        progress.set_end_time(activity.file.endTime());
        countIn(visit, activity, paid);
        mailUnclaimed(visit, activity, progress);
        kinds.insert(activity.type);
    }
    return kinds;
}

void countForPack(Visit& visit, const happened::Paid& paid) {
    const std::int64_t now = visit.game.now();
    const auto end = endOfNewPlayerPack(visit.player.info().create_time(), visit.game.settings.zone * secondsAnHour);
    if (now - paid.waited >= end) return;
    auto& saved = visit.saved<save::Activities>();
    saved.set_pack_charge(saved.pack_charge() + paid.diamonds);
    if (now >= end) visit.push(getPack(visit, {}));  // by now the client no longer counts payments itself
}

// Counts the payment in the activities that ran when it was made, even if they have ended. An activity that has begun
// since then counts it only if no ended one of the same type has, so that no payment counts in two rounds.
void countPayment(Visit& visit, const happened::Paid& paid) {
    const std::set<int> counted = countInEnded(visit, paid);
    for (const Activity& activity : runningActivities(visit)) {
        const bool isInTime = activity.file.runsAt(visit.game.now() - paid.waited);
        if (isInTime || !counted.contains(activity.type)) countIn(visit, activity, paid);
    }
    countForPack(visit, paid);
}

const Domain domain("activity_progress", [](Duties& duties) {
    duties.answer(getTiers<wire::SGetAddPay, wire::CGetAddPay, TOTAL_PAY>);
    duties.answer(getTiers<wire::SGetConsume, wire::CGetConsume, TOTAL_CONSUME>);
    duties.answer(getTiers<wire::SGetOnePay, wire::CGetOnePay, SINGLE_PAY>);
    duties.answer(claimTotal<wire::SGiveAddPayReward, wire::CGiveAddPayReward, TOTAL_PAY>);
    duties.answer(claimTotal<wire::SGiveConsumeReward, wire::CGiveConsumeReward, TOTAL_CONSUME>);
    duties.answer(claimOnePay);
    duties.answer(getOffers);
    duties.answer(buyOffer);
    duties.answer(getExchanges);
    duties.answer(exchange);
    duties.answer(getPack);
    duties.answer(claimPack);
    duties.answer(getRebate);
    duties.answer(claimRebate);
    duties.hear(countPayment);
    duties.hear(countSpending);
});

}  // namespace

bool countsPayments(const Activity& activity) { return activity.type == SINGLE_PAY || activity.type == TOTAL_PAY; }

void mailPrizes(Visit& visit, const std::vector<wire::RewardItemData>& prizes) {
    sendPrizes(visit, {"행사 선물을 두고 가셨어요",
                       "행사는 끝났지만 받으실 선물은 잘 챙겨 두었어요.\n잊지 말고 꺼내 가세요!", prizes});
}

void mailUnclaimed(Visit& visit, const Activity& ended, save::ActivityProgress& progress) {
    std::vector<wire::RewardItemData> prizes;
    for (const Tier& tier : ended.file.tiers) {
        const int left = claimsLeft(ended, tier, progress);
        for (int time = 0; time < left; ++time)
            for (const Reward& item : tier.reward) prizes.push_back(reward(item));
        auto& row = rowOf(progress, tier.threshold);
        row.set_taken(row.taken() + left);
    }
    mailPrizes(visit, prizes);
}

save::ActivityProgress& progressOf(Visit& visit, int active_id) {
    using Progress = save::ActivityProgress;
    Progress& progress = entryFor(*visit.saved<save::Activities>().mutable_running(), active_id, &Progress::active_id,
                                  &Progress::set_active_id);
    for (const Activity& activity : runningActivities(visit))
        if (activity.id == active_id) progress.set_end_time(activity.file.endTime());
    return progress;
}

save::ActivityProgress::Row& rowOf(save::ActivityProgress& progress, int id) {
    using Row = save::ActivityProgress::Row;
    return entryFor(*progress.mutable_rows(), id, &Row::id, &Row::set_id);
}
