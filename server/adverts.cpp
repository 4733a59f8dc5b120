// Adverts: bought, shared and liked, and the hourly contest for the best place.
//
// The contest is settled at the full hour. A player's place decides what share he gets of the advert's effect and of
// the prize, which is the constant ad_contest_gold. Neighbours, the made-up players of server/neighbours.h, bid and
// like adverts too.
#include "server/adverts.h"

#include <algorithm>
#include <vector>

#include "engine/Strings.h"
#include "rules/Days.h"
#include "rules/formulas/Adverts.h"
#include "rules/formulas/Boards.h"
#include "rules/formulas/Friends.h"
#include "server/adverts_save.pb.h"
#include "server/boards.h"
#include "server/chat.h"
#include "server/friends.h"
#include "server/levels.h"
#include "server/lists.h"
#include "server/mails.h"
#include "server/neighbours.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

using Advert = save::Adverts::Advert;

constexpr int biddingLevel = 8;    // a neighbour bids from this level of his restaurant
constexpr int busyNeighbours = 3;  // how many advertise at a time, and how many like an advert in the world chat
constexpr int likeGap = 20;        // seconds between the likes of two neighbours
constexpr int likesRewarded = 30;  // likes a day that earn a reward, for other players' adverts

std::int64_t endOf(const World& game, const Advert& advert) {
    const AdRow* row = game.tables.st_ad.find(advert.data().config_id());
    return row ? adverts::endOf(*row, advert.data().begin_time(), advert.data().assist()) : 0;
}

// The player's running adverts, and his bid for the next hour. Removes those that have ended. It also removes any that
// would begin later than the next hour: they were bought while the server's clock was ahead.
auto& heldBy(Visit& visit) {
    auto& held = *visit.saved<save::Adverts>().mutable_adverts();
    const std::int64_t now = visit.game.now(), latest = now + World::early + secondsAnHour;
    eraseIf(held, [&](const Advert& advert) {
        return endOf(visit.game, advert) <= now || advert.data().begin_time() > latest;
    });
    return held;
}

Advert* running(Visit& visit, int ad_id) {
    for (Advert& advert : heldBy(visit)) {
        if (advert.data().config_id() == ad_id && advert.data().begin_time() <= visit.game.now()) return &advert;
    }
    return nullptr;
}

// The player's advert that begins at this time, added if there is none.
Advert& advertAt(Visit& visit, int ad_id, std::int64_t begin) {
    auto& held = heldBy(visit);
    for (Advert& advert : held) {
        if (advert.data().config_id() == ad_id && advert.data().begin_time() == begin) return advert;
    }
    Advert& advert = *held.Add();
    advert.mutable_data()->set_config_id(ad_id);
    advert.mutable_data()->set_begin_time(int(begin));
    return advert;
}

std::string lineOf(const Visit& visit, const char* key) {
    return engine::formatText(visit.game.tables.text(key), visit.player.info().name());
}

// ---- the contest ----

std::int64_t nextFullHour(std::int64_t time) { return (time / secondsAnHour + 1) * secondsAnHour; }

// The hour for which the player bids, as his screen showed it. His clock may be a little ahead, and already show the
// next hour.
std::int64_t hourBidFor(const World& game, const wire::CBuyAD& request) {
    const std::int64_t next = nextFullHour(game.now());
    if (!request.has_begin_time() || request.begin_time() == next) return next;
    if (request.begin_time() != nextFullHour(game.now() + World::early)) throw Refused{wire::BIDDING_OVER};
    return request.begin_time();
}

bool isBidFor(const World& game, const Advert& advert, std::int64_t begin) {
    const AdRow* row = game.tables.st_ad.find(advert.data().config_id());
    return row && adverts::isContest(*row) && advert.data().begin_time() == begin;
}

// All bids for the hour that starts at `begin`. The one for the most copies comes first. Neighbours with large
// restaurants bid for a few copies every other hour. They are ahead of players with equal bids, as if they had bid
// first.
Standings bidsFor(Transaction& transaction, std::int64_t begin) {
    const World& game = transaction.game;
    Standings bids;
    for (const int id : neighbours(transaction)) {
        const int level = game.players.load(id).restaurant().level();
        if (level >= biddingLevel && (begin / secondsAnHour + level) % 2 == 0) bids.push_back({id, level / 4});
    }
    for (const int id : game.players.ids()) {
        const auto held = game.players.saved<save::Adverts>(id);
        for (const Advert& advert : held.adverts()) {
            if (isBidFor(game, advert, begin)) bids.push_back({id, advert.data().copise(), advert.bid_number()});
        }
    }
    sortBestFirst(bids);
    return bids;
}

// The bids for an hour that has begun, which no longer change. They are kept because reading every player takes a
// while, and at the full hour everyone who has bid needs them.
struct FinalBids {
    std::int64_t begin = 0;
    Standings bids;
};

const Standings& finalBids(Transaction& transaction, std::int64_t begin) {
    auto& known = transaction.game.passing<FinalBids>();
    if (known.begin != begin) known = {begin, bidsFor(transaction, begin)};
    return known.bids;
}

// Fills the board of the bids for the next hour, or that of the adverts that run now.
void enterBids(Visit& visit, const BoardWanted& wanted) {
    const int hour = hourOfDay(visit.game, visit.game.now());
    const std::int64_t next = nextFullHour(visit.game.now());
    if (wanted.id == boards::advertContest(hour)) wanted.board = bidsFor(visit.transaction, next);
    if (wanted.id == boards::runningContest(hour)) wanted.board = finalBids(visit.transaction, next - secondsAnHour);
}

// Mails the player his place and the prize. He gets the same share of the prize as of the advert's effect.
void sendResult(Visit& visit, const AdRow& row, int place) {
    const std::string text = visit.game.say("광고 경쟁에서 %d위를 했어요. 순위에 따라 요리값을 더 받아요.");
    Letter letter{row.ad_name, engine::formatText(text, place)};
    if (const int gold = visit.game.tables.constant("ad_contest_gold") * adverts::placeBonus(row, place) / 100)
        letter.rewards = {reward(RW_PROP, PROP_GOLD_ID, gold)};
    sendMail(visit, letter);
}

// Reads the stored adverts directly, as heldBy() would remove one that has ended while the server was off.
void settleBid(Visit& visit, const save::AdvertContestEnds& contest) {
    for (Advert& advert : *visit.saved<save::Adverts>().mutable_adverts()) {
        if (!isBidFor(visit.game, advert, contest.begin_time())) continue;
        const AdRow& row = visit.game.tables.st_ad.at(advert.data().config_id());
        advert.set_place(placeOf(finalBids(visit.transaction, contest.begin_time()), visit.player_id));
        sendResult(visit, row, advert.place());
        if (advert.place() != 1 || endOf(visit.game, advert) <= visit.game.now()) continue;
        announce(visit, chats::shout,
                 engine::formatText(visit.game.tables.text("ad_first_msg"), visit.player.info().name(),
                                    advert.data().context()));
    }
}

// ---- likes ----

void like(Visit& owner, Advert& advert, int player_id) {
    advert.add_liked_by(player_id);
    advert.mutable_data()->set_assist(advert.liked_by_size());
    wire::SAssistADByPlayer liked;
    liked.set_ad(advert.data().config_id());
    liked.set_assist_num(advert.data().assist());
    owner.push(liked);
}

// Whether a like earns a reward. A like for a neighbour's advert always does, as neighbours advertise only now and
// then. Likes for other players' adverts do only `likesRewarded` times a day, as anybody can quickly make another
// account to advertise with.
bool earnsReward(Visit& visit, int owner_id) {
    if (isNeighbour(visit.transaction, owner_id)) return true;
    auto& record = visit.saved<save::Adverts>();
    if (record.day() != visit.game.today()) record.set_likes_rewarded(0);
    record.set_day(visit.game.today());
    record.set_likes_rewarded(record.likes_rewarded() + 1);
    return record.likes_rewarded() <= likesRewarded;
}

wire::SAssistAD assistAD(Visit& visit, const wire::CAssistAD& request) {
    if (request.player_id() == visit.player_id) throw Refused{wire::BAD_REQUEST};
    Visit& owner = visit.other(request.player_id());
    Advert* advert = running(owner, request.ad_id());
    if (!advert) throw Refused{wire::ADVERT_OVER};
    if (std::ranges::count(advert->liked_by(), visit.player_id)) throw Refused{wire::ADVERT_LIKED};
    like(owner, *advert, visit.player_id);
    wire::SAssistAD reply;
    reply.set_has_get_reward(earnsReward(visit, owner.player_id));
    if (reply.has_get_reward()) grantGroup(visit, visit.game.tables.constant("ad_reward_id"));
    visit.tell(happened::AdvertLiked{});
    return reply;
}

void showToNeighbour(Visit& owner, int ad_id, int neighbour_id, int turn = 1) {
    save::NeighbourSeesAdvert sight;
    sight.set_neighbour_id(neighbour_id);
    sight.set_ad_id(ad_id);
    owner.tellAt(owner.game.now() + turn * likeGap, sight);
}

void likeAsNeighbour(Visit& owner, const save::NeighbourSeesAdvert& sight) {
    Advert* advert = running(owner, sight.ad_id());
    if (advert && !std::ranges::count(advert->liked_by(), sight.neighbour_id()))
        like(owner, *advert, sight.neighbour_id());
}

// Gives a player who is alone on the server something to like in the world chat.
void letNeighboursAdvertise(Visit& visit) {
    if (visit.player.restaurant().level() < chats::worldLevel) return;
    const auto& rows = visit.game.tables.st_ad;
    const auto row = std::ranges::find_if_not(rows, adverts::isContest);
    if (row == rows.end()) return;
    const auto all = neighbours(visit.transaction);
    for (auto id = all.rbegin(); id != all.rbegin() + busyNeighbours; ++id) {
        Visit& neighbour = visit.other(*id);
        if (running(neighbour, row->config_id)) continue;
        advertAt(neighbour, row->config_id, visit.game.now()).mutable_data()->set_copise(1);
        shareWithWorld(neighbour, lineOf(neighbour, "ad_shard_msg"), row->config_id);
    }
}

void greetGrowth(Visit& visit, const RestaurantGrew&) { letNeighboursAdvertise(visit); }

// Replaces neighbours' adverts that have ended, for players who are in the game.
void advertiseAgain(Transaction& transaction, std::int64_t) {
    for (const int id : transaction.game.players.ids())
        if (transaction.game.session(id)) letNeighboursAdvertise(transaction.visit(id));
}

// ---- the owner's requests ----

wire::SGetADInfo getADInfo(Visit& visit, const wire::CGetADInfo&) {
    letNeighboursAdvertise(visit);
    wire::SGetADInfo reply;
    for (const Advert& advert : heldBy(visit)) *reply.add_ad_datas() = advert.data();
    return reply;
}

wire::SBuyAD buyAD(Visit& visit, const wire::CBuyAD& request) {
    const AdRow* row = visit.game.tables.st_ad.find(request.id());
    if (!row) throw Refused{wire::NOT_FOUND};
    const bool isBid = adverts::isContest(*row);
    const std::int64_t begin = isBid ? hourBidFor(visit.game, request) : visit.game.now();
    if (request.num() < 1 || request.num() > (isBid ? adverts::mostCopies : 1)) throw Refused{wire::BAD_REQUEST};
    if (engine::utf8::length(request.context()) > adverts::longestWording) throw Refused{wire::BAD_REQUEST};
    if (!isBid && running(visit, request.id())) throw Refused{wire::ALREADY_OWNED};
    pay(visit, row->prop_id, std::int64_t{row->porp_num} * request.num());

    Advert& advert = advertAt(visit, request.id(), begin);
    auto& data = *advert.mutable_data();
    if (isBid && data.copise() == 0) {
        save::AdvertContestEnds contest;
        contest.set_begin_time(data.begin_time());
        visit.tellAt(data.begin_time(), contest);
    }
    if (isBid) {
        auto& bids = visit.shared<save::AdvertBids>();
        bids.set_made(bids.made() + 1);
        advert.set_bid_number(bids.made());
    }
    data.set_copise(data.copise() + request.num());
    data.set_context(request.context());
    wire::SBuyAD reply;
    *reply.mutable_ad_data() = data;
    return reply;
}

wire::error_message showToWorld(Visit& visit, wire::ADData& data) {
    if (data.shard_world() >= adverts::worldShares) return wire::LIMIT_REACHED;
    data.set_shard_world(data.shard_world() + 1);
    shareWithWorld(visit, lineOf(visit, "ad_shard_msg"), data.config_id());
    const auto all = neighbours(visit.transaction);
    for (int turn = 1; turn <= busyNeighbours; ++turn) showToNeighbour(visit, data.config_id(), all[turn - 1], turn);
    return wire::SUCCESS;
}

// Shows the advert to a friend who hasn't seen it yet.
wire::error_message showToFriend(Visit& visit, Advert& advert, int friend_id) {
    if (!isFriend(visit, friend_id)) return wire::NOT_FRIENDS;
    if (std::ranges::count(advert.shared_with(), friend_id)) return wire::ADVERT_KNOWN;
    advert.add_shared_with(friend_id);
    shareWithFriend(visit, friend_id, lineOf(visit, "ad_shard_msg"), advert.data().config_id());
    if (isNeighbour(visit.transaction, friend_id)) showToNeighbour(visit, advert.data().config_id(), friend_id);
    return wire::SUCCESS;
}

// Shares the advert in the chats that the player has chosen. Refuses only if it reaches nobody: a receiver who is no
// longer a friend doesn't keep it from the others.
wire::SShardAD shardAD(Visit& visit, const wire::CShardAD& request) {
    Advert* advert = running(visit, request.id());
    if (!advert) throw Refused{wire::ADVERT_OVER};
    std::vector<wire::error_message> outcomes;
    for (const auto& target : request.shard_datas()) {
        if (target.channel() == adverts::world) {
            outcomes.push_back(showToWorld(visit, *advert->mutable_data()));
        } else if (target.channel() == adverts::friends) {
            for (const int friend_id : target.values()) outcomes.push_back(showToFriend(visit, *advert, friend_id));
        } else {
            throw Refused{wire::BAD_REQUEST};
        }
    }
    if (outcomes.empty()) throw Refused{wire::BAD_REQUEST};
    if (std::ranges::count(outcomes, wire::SUCCESS) == 0) throw Refused{outcomes.front()};
    wire::SShardAD reply;
    *reply.mutable_ad_data() = advert->data();
    reply.set_assist_num(advert->data().assist());
    return reply;
}

const Domain domain("adverts", [](Duties& duties) {
    duties.answer(getADInfo);
    duties.answer(buyAD);
    duties.answer(shardAD);
    duties.answer(assistAD);
    duties.hear(enterBids);
    duties.hear(settleBid);
    duties.hear(greetGrowth);
    duties.hear(likeAsNeighbour);
    duties.at(Schedule::hourly(), "adverts.neighbours", advertiseAgain);
});

}  // namespace

int advertised(Visit& visit, effects::Effect_Type effect) {
    int percent = 0;
    for (const Advert& advert : heldBy(visit)) {
        const AdRow& row = visit.game.tables.st_ad.at(advert.data().config_id());
        if (row.ad_effect != effect) continue;
        percent += row.ad_value * (adverts::isContest(row) ? adverts::placeBonus(row, advert.place()) : 100) / 100;
    }
    return percent;
}
