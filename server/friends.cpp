// Friendships, the blacklist and the daily points. A friendship is always stored on both sides. Neighbours, the made-up
// players of server/neighbours.h, can be friends too.
#include "server/friends.h"

#include <algorithm>

#include "friend.pb.h"
#include "rules/formulas/Friends.h"
#include "server/boards.h"
#include "server/dates.h"
#include "server/friends_save.pb.h"
#include "server/neighbours.h"
#include "server/props.h"
#include "server/world.h"

namespace {

using Ids = google::protobuf::RepeatedField<int>;

constexpr int recommendations = 8;
constexpr int longestList = 200;                       // entries in the list of requests, and in the blacklist
constexpr int answerTime = 4;                          // seconds between the answers of two neighbours
constexpr int requestsAtOnce = 30, requestPause = 10;  // requests at once, and then the seconds between two

bool holds(const Ids& ids, int id) { return std::ranges::count(ids, id) > 0; }

void put(Ids& ids, int id) {
    if (!holds(ids, id)) ids.Add(id);
}

// Removes the id. Returns false if it wasn't in the list.
bool drop(Ids& ids, int id) {
    const auto found = std::ranges::find(ids, id);
    if (found == ids.end()) return false;
    ids.erase(found);
    return true;
}

// The player's friends and points. Clears the lists of the day if they are from an earlier one, even if he hasn't been
// in the game today.
save::Friends& circleOf(Visit& visit) {
    auto& circle = visit.saved<save::Friends>();
    if (circle.day() != visit.game.today()) {
        circle.set_day(visit.game.today());
        circle.clear_gave_to();
        circle.clear_claimed_from();
    }
    return circle;
}

template <class Card>
Card cardOf(Visit& viewer, int player_id) {
    const auto& info = viewer.other(player_id).player.info();
    Card card;
    card.set_player_id(player_id);
    card.set_name(info.name());
    card.set_level(info.level());
    card.set_icon(info.icon_id());
    card.set_dan(gradeOf(viewer.transaction, player_id));
    return card;
}

wire::FriendInfo infoOf(Visit& viewer, int player_id) {
    const auto& circle = circleOf(viewer);
    auto info = cardOf<wire::FriendInfo>(viewer, player_id);
    info.set_is_send_friend_point(holds(circle.gave_to(), player_id));
    info.set_is_get_friend_point(holds(circle.points_waiting(), player_id) ? friendship::pointWaits
                                 : holds(circle.claimed_from(), player_id) ? friendship::pointClaimed
                                                                           : friendship::noPoint);
    return info;
}

template <class Push>
void introduce(Visit& to, int player_id) {
    Push push;
    *push.mutable_friend_data() = infoOf(to, player_id);
    to.push(push);
}

// The player's friends, with neighbours last: points for all friends are given in this order, and he has only ten a
// day.
std::vector<int> friendsOf(Visit& visit) {
    const auto& friends = circleOf(visit).friends();
    std::vector<int> ids(friends.begin(), friends.end());
    std::ranges::stable_partition(ids, [&](int id) { return !isNeighbour(visit.transaction, id); });
    return ids;
}

// ---- finding ----

wire::SGetFriendInfo getFriendInfo(Visit& visit, const wire::CGetFriendInfo&) {
    const auto& circle = circleOf(visit);
    wire::SGetFriendInfo reply;
    reply.set_send_friend_point_num(circle.gave_to_size());
    reply.set_get_friend_point_num(circle.claimed_from_size());
    for (const int id : friendsOf(visit)) *reply.add_friends() = infoOf(visit, id);
    for (const int id : circle.askers()) *reply.add_verify_list() = infoOf(visit, id);
    for (const int id : circle.blocked()) *reply.add_black_list() = cardOf<wire::BlackData>(visit, id);
    return reply;
}

void showLists(Visit& visit) {
    if (visit.session) visit.push(getFriendInfo(visit, {}));
}

// Suggests strangers at random, first those who are in the game.
wire::SGetRecommendFriends recommend(Visit& visit, const wire::CGetRecommendFriends&) {
    neighbours(visit.transaction);
    World& game = visit.game;
    auto ids = game.players.ids();
    std::ranges::shuffle(ids, std::minstd_rand(game.random(1, 1'000'000)));
    std::ranges::stable_partition(ids, [&](int id) { return game.session(id) != nullptr; });
    wire::SGetRecommendFriends reply;
    for (const int id : ids) {
        if (reply.friend_datas_size() == recommendations) break;
        if (id == visit.player_id || isFriend(visit, id) || blocks(visit, id)) continue;
        if (!blocks(visit.other(id), visit.player_id)) *reply.add_friend_datas() = infoOf(visit, id);
    }
    return reply;
}

// Finds a player by id or by name. 0 if there is none, or if it is the player himself.
int playerMeant(Visit& visit, const auto& key) {
    neighbours(visit.transaction);
    const Players& players = visit.game.players;
    const int id = key.has_player_id() ? key.player_id() : players.named(key.name()).value_or(0);
    return id != visit.player_id && players.exists(id) ? id : 0;
}

wire::SSearchFriend search(Visit& visit, const wire::CSearchFriend& request) {
    int id = playerMeant(visit, request);
    if (!id) id = visit.game.players.namedLike(request.name(), visit.player_id).value_or(0);
    if (!id) throw Refused{wire::NOT_FIND_PLAYER_DATA};
    wire::SSearchFriend reply;
    *reply.mutable_friend_data() = infoOf(visit, id);
    return reply;
}

// ---- becoming friends ----

bool isFull(Visit& visit) { return circleOf(visit).friends_size() >= friendship::most; }

// Makes them friends, and tells the one who asked.
void befriend(Visit& asker, Visit& asked) {
    for (const auto& [one, other] : {std::pair(&asker, &asked), std::pair(&asked, &asker)}) {
        put(*circleOf(*one).mutable_friends(), other->player_id);
        drop(*circleOf(*one).mutable_askers(), other->player_id);
    }
    introduce<wire::SNewFriend>(asker, asked.player_id);
}

// If several neighbours are asked at once, the first accepts right away, and the others one after another.
void acceptInTurn(Visit& asker, Visit& neighbour, int turn) {
    if (!turn) return befriend(asker, neighbour);
    put(*circleOf(neighbour).mutable_askers(), asker.player_id);
    save::NeighbourAccepts answer;
    answer.set_neighbour_id(neighbour.player_id);
    asker.tellAt(asker.game.now() + turn * answerTime, answer);
}

void acceptAsNeighbour(Visit& asker, const save::NeighbourAccepts& answer) {
    Visit& neighbour = asker.other(answer.neighbour_id());
    const bool waits = drop(*circleOf(neighbour).mutable_askers(), asker.player_id);
    if (waits && !isFull(asker) && !blocks(asker, neighbour.player_id)) befriend(asker, neighbour);
}

// Limits the requests to other players. Otherwise somebody could fill another player's connection: with his blacklist
// he can take a request back, and then ask again.
bool mayAskAgain(Visit& visit) {
    auto& circle = circleOf(visit);
    const std::int64_t now = visit.game.now();
    constexpr int longest = requestsAtOnce * requestPause;
    if (isOver(circle.asked_until(), now, longest + requestPause)) circle.set_asked_until(now);
    if (circle.asked_until() >= now + longest) return false;
    circle.set_asked_until(circle.asked_until() + requestPause);
    return true;
}

wire::error_message ask(Visit& visit, int player_id, int turn) {
    if (player_id == visit.player_id || !visit.game.players.exists(player_id)) return wire::NOT_FIND_PLAYER_DATA;
    Visit& asked = visit.other(player_id);
    auto& askers = *circleOf(asked).mutable_askers();
    if (isFriend(visit, player_id)) return wire::HAS_FRIEND;
    if (blocks(visit, player_id)) return wire::HAS_BLACK_LIST;
    if (blocks(asked, visit.player_id)) return wire::HAS_PLAYER_BLACK_LIST;
    if (holds(askers, visit.player_id)) return wire::HAS_VERIFY_FRIEND;
    if (isFull(visit)) return wire::FRIENDS_FULL;
    if (isNeighbour(visit.transaction, player_id)) {  // neighbours have room for everybody
        acceptInTurn(visit, asked, turn);
    } else if (!mayAskAgain(visit)) {
        return wire::REQUESTS_TOO_FAST;
    } else {
        const bool isFullList = askers.size() >= longestList;
        if (isFullList) askers.erase(askers.begin());  // the oldest request; that player may ask again
        askers.Add(visit.player_id);
        if (isFullList) showLists(asked);
        introduce<wire::SNewVerifyFriend>(asked, visit.player_id);
    }
    return wire::SUCCESS;
}

// Asks players to become friends. Refuses only if none of them could be asked.
wire::SAddFriend addFriend(Visit& visit, const wire::CAddFriend& request) {
    visit.placeReply();
    wire::SAddFriend reply;
    wire::error_message refusal = wire::BAD_REQUEST;
    for (const int id : request.player_id()) {
        refusal = ask(visit, id, reply.player_id_size());
        if (refusal == wire::SUCCESS) reply.add_player_id(id);
    }
    if (reply.player_id().empty()) throw Refused{refusal};
    return reply;
}

// A request stays open if one side has no room for another friend. The player can refuse even a request that was taken
// back, so that it disappears from his list.
wire::SVerifyFriends verify(Visit& visit, const wire::CVerifyFriends& request) {
    wire::SVerifyFriends reply;
    wire::error_message refusal = wire::NOT_FOUND;
    for (const auto& answer : request.verify_datas()) {
        const int id = answer.player_id();
        const bool accepts = answer.state() == friendship::accepted;
        if (isFriend(visit, id)) refusal = wire::HAS_FRIEND;
        if (accepts && !holds(circleOf(visit).askers(), id)) continue;
        if (accepts && (isFull(visit) || isFull(visit.other(id)))) {
            refusal = wire::FRIENDS_FULL;
            continue;
        }
        auto& answered = *reply.add_verify_datas();
        answered.set_player_id(id);
        answered.set_state(accepts ? friendship::accepted : friendship::refused);
        drop(*circleOf(visit).mutable_askers(), id);
        if (!accepts) continue;
        befriend(visit.other(id), visit);
        showLists(visit.other(id));
        *answered.mutable_friend_data() = infoOf(visit, id);
    }
    if (reply.verify_datas().empty()) throw Refused{refusal};
    if (std::ranges::count(reply.verify_datas(), friendship::accepted, &wire::VerifyData::state)) showLists(visit);
    return reply;
}

// ---- points ----

void bringPoint(Visit& receiver, int giver_id) {
    circleOf(receiver).add_points_waiting(giver_id);
    wire::SNewGiveFriendPoint gift;
    gift.set_friend_id(giver_id);
    gift.set_is_get_friend_point(friendship::pointWaits);
    receiver.push(gift);
}

void givePoint(Visit& giver, Visit& receiver) {
    circleOf(giver).add_gave_to(receiver.player_id);
    if (isNeighbour(receiver.transaction, receiver.player_id)) return;  // neighbours don't collect points
    bringPoint(receiver, giver.player_id);
}

// Lets a neighbour give the player a point in return for his. If it comes after midnight, it still counts for the day
// before.
void returnPoint(Visit& visit, const save::NeighbourReturnsPoint& thanks) {
    Visit& neighbour = visit.other(thanks.neighbour_id());
    if (!isFriend(visit, neighbour.player_id)) return;
    if (thanks.day() != visit.game.today()) return bringPoint(visit, neighbour.player_id);
    if (!holds(circleOf(neighbour).gave_to(), visit.player_id)) givePoint(neighbour, visit);
}

wire::SSendFriendPoint sendPoints(Visit& visit, const wire::CSendFriendPoint& request) {
    visit.placeReply();
    const auto& circle = circleOf(visit);
    if (circle.gave_to_size() >= friendship::pointsADay) throw Refused{wire::POINTS_ALL_GIVEN};
    wire::SSendFriendPoint reply;
    for (const int id : request.friend_ids()) {
        if (circle.gave_to_size() == friendship::pointsADay || !isFriend(visit, id) || holds(circle.gave_to(), id))
            continue;
        givePoint(visit, visit.other(id));
        if (isNeighbour(visit.transaction, id)) {
            save::NeighbourReturnsPoint thanks;
            thanks.set_neighbour_id(id);
            thanks.set_day(visit.game.today());
            visit.tellAt(visit.game.now() + (reply.friend_ids_size() + 1) * answerTime, thanks);
        }
        reply.add_friend_ids(id);
    }
    if (reply.friend_ids().empty()) throw Refused{wire::ALREADY_DONE};
    visit.tell(happened::FriendPointsSent{reply.friend_ids_size()});
    return reply;
}

// Claims points that friends have given. Those of former friends are claimed together with the last ones of present
// friends, as the client shows no card for former friends.
wire::SGiveFriendPoint claimPoints(Visit& visit, const wire::CGiveFriendPoint& request) {
    auto& circle = circleOf(visit);
    if (circle.claimed_from_size() >= friendship::pointsADay) throw Refused{wire::POINTS_ALL_CLAIMED};
    wire::SGiveFriendPoint reply;
    Ids givers = request.friend_ids();
    const auto keepsWaiting = [&](int id) { return isFriend(visit, id) && !holds(givers, id); };
    if (std::ranges::none_of(circle.points_waiting(), keepsWaiting)) givers.MergeFrom(circle.points_waiting());
    for (const int id : givers) {
        while (circle.claimed_from_size() < friendship::pointsADay && drop(*circle.mutable_points_waiting(), id)) {
            circle.add_claimed_from(id);
            reply.add_friend_ids(id);
        }
    }
    if (reply.friend_ids().empty()) throw Refused{wire::ALREADY_DONE};
    give(visit, PROP_FRIEND_POINT, reply.friend_ids_size());
    return reply;
}

// ---- parting ----

void part(Visit& visit, int friend_id) {
    if (!isFriend(visit, friend_id)) return;
    Visit& left = visit.other(friend_id);
    drop(*circleOf(visit).mutable_friends(), friend_id);
    drop(*circleOf(left).mutable_friends(), visit.player_id);
    wire::SReleiveFriend news;
    news.set_friend_id(visit.player_id);
    left.push(news);
}

wire::SDelFriends delFriends(Visit& visit, const wire::CDelFriends& request) {
    for (const int id : request.player_ids()) part(visit, id);
    wire::SDelFriends reply;
    *reply.mutable_player_ids() = request.player_ids();
    return reply;
}

// Puts players on the blacklist. This also ends their friendship with the player, and any open requests between them in
// both directions.
wire::SAddBlackList block(Visit& visit, const wire::CAddBlackList& request) {
    auto& circle = circleOf(visit);
    wire::SAddBlackList reply;
    for (const auto& key : request.black_datas()) {
        const int id = playerMeant(visit, key);
        if (!id) continue;
        part(visit, id);
        drop(*circle.mutable_askers(), id);
        if (drop(*circleOf(visit.other(id)).mutable_askers(), visit.player_id)) showLists(visit.other(id));
        put(*circle.mutable_blocked(), id);
        *reply.add_black_datas() = cardOf<wire::BlackData>(visit, id);
    }
    if (circle.blocked_size() > longestList) throw Refused{wire::BLACKLIST_FULL};
    return reply;
}

wire::SDelBlackList unblock(Visit& visit, const wire::CDelBlackList& request) {
    wire::SDelBlackList reply;
    for (const auto& entry : request.black_datas()) {
        drop(*circleOf(visit).mutable_blocked(), entry.player_id());
        reply.add_black_datas()->set_player_id(entry.player_id());
    }
    return reply;
}

// ---- new looks ----

// Updates the lists of everybody in the game who has the player on one of them.
void showNewLooks(Visit& visit, const happened::LooksChanged&) {
    for (const int id : visit.game.players.ids()) {
        if (id == visit.player_id || !visit.game.session(id)) continue;
        const auto& circle = circleOf(visit.other(id));
        if (holds(circle.friends(), visit.player_id) || holds(circle.askers(), visit.player_id) ||
            holds(circle.blocked(), visit.player_id))
            showLists(visit.other(id));
    }
}

const Domain domain("friends", [](Duties& duties) {
    duties.answer(getFriendInfo);
    duties.answer(recommend);
    duties.answer(search);
    duties.answer(addFriend);
    duties.answer(verify);
    duties.answer(sendPoints);
    duties.answer(claimPoints);
    duties.answer(delFriends);
    duties.answer(block);
    duties.answer(unblock);
    duties.hear(acceptAsNeighbour);
    duties.hear(returnPoint);
    duties.hear(showNewLooks);
});

}  // namespace

bool isFriend(Visit& visit, int player_id) { return holds(visit.saved<save::Friends>().friends(), player_id); }

bool blocks(Visit& visit, int player_id) { return holds(visit.saved<save::Friends>().blocked(), player_id); }
