#include "engine/Strings.h"
#include "rules/GuestKey.h"
#include "rules/formulas/Player.h"
#include "server/dates.h"
#include "server/edition.h"
#include "server/guests_save.pb.h"
#include "server/mails.h"
#include "server/newplayer.h"
#include "server/props.h"
#include "server/secrets.h"
#include "server/text.h"
#include "server/transfer.h"
#include "server/world.h"

namespace {

constexpr std::size_t longestId = 128;  // bytes

// Whether the game's own letters are signed with this name, so that no player may have it.
bool signsLetters(const World& game, std::string name) {
    std::string sender = game.say(Letter{}.sender);
    for (std::string* each : {&name, &sender}) std::erase(*each, ' ');
    return name == sender;
}

void requireFreeName(const World& game, const std::string& name) {
    if (name.empty()) throw Refused{wire::NAME_MISSING};
    if (!isPlainName(name)) throw Refused{wire::NAME_REFUSED};
    if (engine::utf8::length(name) > player::longestName) throw Refused{wire::NAME_TOO_LONG};
    if (game.players.named(name) || signsLetters(game, name)) throw Refused{wire::NAME_TAKEN};
}

// A connection can enter the game only once, and for one player.
void requireNewcomer(const Visit& visit) {
    if (visit.session) throw BadMessage("a second session on one connection");
}

// Refuses a store's account that neither the token nor the device proves. Called again once the account leads to a
// restaurant, as the server stores only then which token and device prove it from now on.
void requireProof(Players& players, const Account& account, const std::string& token) {
    if (!account.isGuest() && !players.prove(account, token)) throw Refused{wire::LOGIN_FAILED};
}

struct NewcomersLimit {
    std::int64_t taken_until = 0;  // Unix seconds; each new player moves it on by a minute
};

// Keeps a script from filling the disk with new players. Friends never reach the limit, not even sixty at once. The
// limit is for the server as a whole, as all players may come from one address.
void limitNewcomers(World& game) {
    constexpr int pause = 60, most = 60 * pause;
    std::int64_t& taken = game.passing<NewcomersLimit>().taken_until;
    if (isOver(taken, game.now(), most)) taken = game.now();
    if (taken + pause > game.now() + most) throw Refused{wire::TOO_MANY_NEW};
    taken += pause;
}

wire::SLogin enterGame(Visit& visit, int player_id) {
    const std::string secret = newSecret();
    visit.game.storedSessions.begin(player_id, secret, visit.game.now());
    Visit& arrival = visit.other(player_id);
    if (arrival.session) arrival.player.set_seen_at(arrival.session->heard_at);
    arrival.session = nullptr;  // an earlier session is over, and the new client asks for all it needs
    arrival.peer = nullptr;
    World::greetDay(arrival);
    arrival.tell(happened::LoggedIn{});
    arrival.player.set_seen_at(visit.game.now());

    const save::Player& player = arrival.player;
    wire::SLogin reply;
    reply.set_server_time(visit.game.now());
    reply.set_table_md5(visit.game.tables.digest);
    reply.set_fight_md5(visit.peer->login.fight_md5());
    *reply.mutable_player_info() = player.info();
    *reply.mutable_vip_info() = player.vip();
    reply.set_session(secret);
    visit.transaction.onceStored([&visit, player_id, secret] { visit.game.enter(player_id, *visit.peer, secret); });
    return reply;
}

wire::SLogin login(Visit& visit, const wire::CLogin& request) {
    requireNewcomer(visit);
    visit.peer->account = {};  // a refused login must leave no account for createPlayer()
    if (!request.edition().empty() && request.edition() != servedEdition().name) throw Refused{wire::OTHER_EDITION};
    if (request.user_id().size() > longestId || request.machine_info().size() > longestId)
        throw Refused{wire::BAD_REQUEST};
    Players& players = visit.game.players;
    Account account{request.server_id(), request.platform(), request.user_id(), request.machine_info()};
    const bool guest = account.isGuest();
    if (account.machine_info == GuestKey::common) {
        if (guest) throw Refused{wire::BAD_REQUEST};
        account.machine_info.clear();  // proves nothing, as every device had this key
    }
    requireProof(players, account, request.token());
    if (guest && account.machine_info.starts_with(GuestKey::heirMark)) players.inherit(account);

    arrive(visit, account);
    const auto player_id = players.find(account);
    if (!player_id && guest) account.user_id = players.newGuest(account);
    visit.peer->account = account;
    visit.peer->login = request;

    wire::SLogin reply = player_id ? enterGame(visit, *player_id) : wire::SLogin();
    if (!player_id) reply.set_ret(wire::CREATE_PLAYER);
    if (!player_id && guest && players.hasMovedAway(account)) reply.set_moved_away(true);
    if (guest) reply.set_user_id(account.user_id);
    return reply;
}

wire::SCheckName checkName(Visit& visit, const wire::CCheckName& request) {
    requireFreeName(visit.game, request.name());
    return {};
}

wire::SSetName setName(Visit& visit, const wire::CSetName& request) {
    requireFreeName(visit.game, request.name());
    pay(visit, PROP_PINK_DIAMOND_ID, player::newNamePrice);
    visit.player.mutable_info()->set_name(request.name());
    visit.tell(happened::LooksChanged{});
    return {};
}

wire::SLogin createPlayer(Visit& visit, const wire::CCreatePlayer& request) {
    Account& account = visit.peer->account;
    if (account.user_id.empty()) throw BadMessage("player creation before the login");
    if (visit.game.players.find(account)) throw Refused{wire::PLAYER_EXISTS};
    requireNewcomer(visit);
    requireFreeName(visit.game, request.name());
    limitNewcomers(visit.game);
    const int player_id = newPlayer(visit.transaction, request.name()).player_id;
    visit.game.players.open(account, player_id);
    requireProof(visit.game.players, account, visit.peer->login.token());
    return enterGame(visit, player_id);
}

wire::SFirstPack firstPack(Visit&, const wire::CFirstPack&) { return {}; }

wire::SHeartBeat heartBeat(Visit& visit, const wire::CHeartBeat& request) {
    visit.session->outbox.acknowledge(request.received());
    if (request.touched()) visit.passing<save::Guests>().set_touched_at(visit.game.now());
    wire::SHeartBeat reply;
    reply.set_received(visit.session->received);
    return reply;
}

// Tells a device that another one has logged in to the restaurant while it was away.
wire::SReconnect putOut(Visit& visit) {
    wire::SKickOff kick;
    kick.set_reason(wire::LOGGED_IN_ELSEWHERE);
    visit.push(kick);
    wire::SReconnect reply;
    reply.set_ret(wire::SESSION_EXPIRED);
    return reply;
}

// Resumes the session where it was. Messages that the client has missed are sent again, unchanged, after this reply.
wire::SReconnect reconnect(Visit& visit, const wire::CReconnect& request) {
    requireNewcomer(visit);
    Session* session = visit.game.session(request.player_id());
    if (session && !session->isOpenedBy(request.session())) return putOut(visit);
    if (!session || !session->canGoOn(request.received())) throw Refused{wire::SESSION_EXPIRED};
    visit.transaction.onceStored([&visit, session] { visit.game.resume(*session, *visit.peer); });
    session->outbox.acknowledge(request.received());
    wire::SReconnect reply;
    reply.set_server_time(visit.game.now());
    reply.set_received(session->received);
    return reply;
}

wire::SGuestBind guestBind(Visit& visit, const wire::CGuestBind& request) {
    // The client may be asking again because a reply was lost, and the store gives a new token at each start. So the
    // guest's device vouches for the account as well.
    const Account store{0, request.platform(), request.user_id(), visit.game.players.deviceOf(visit.player_id)};
    if (store.isGuest() || store.user_id.size() > longestId) throw Refused{wire::BAD_REQUEST};
    requireProof(visit.game.players, store, request.token());
    if (!visit.game.players.bind(visit.player_id, request.platform(), request.user_id())) {
        throw Refused{wire::PLAYER_EXISTS};
    }
    requireProof(visit.game.players, store, request.token());
    visit.transaction.mustLast();
    return {};
}

const Domain domain("login", [](Duties& duties) {
    duties.answerBeforeLogin(login);
    duties.answerBeforeLogin(checkName);
    duties.answerBeforeLogin(createPlayer);
    duties.answerBeforeLogin(reconnect);
    duties.answer(setName);
    duties.answer(firstPack);
    duties.answer(heartBeat);
    duties.answer(guestBind);
});

}  // namespace
