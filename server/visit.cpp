#include "server/visit.h"

#include "server/world.h"

namespace {

std::pair<int, std::string> pack(const google::protobuf::Message& message) {
    return {numberOnWire(*message.GetDescriptor()), message.SerializeAsString()};
}

}  // namespace

int numberOnWire(const google::protobuf::Descriptor& type) {
    if (const int number = wire::numberOf(type)) return number;
    throw std::logic_error(type.name() + " has no number in proto/game_cmd.proto");
}

Records::Message& Records::open(const Message& type) {
    if (const auto known = records.find(&type); known != records.end()) return *known->second.record;
    Open read{std::unique_ptr<Message>(type.New())};
    read.stored = game.players.read(owner, *read.record);
    return *(records[&type] = std::move(read)).record;
}

void Records::store() {
    for (const auto& [type, open] : records) {
        if (open.record->SerializeAsString() != open.stored) game.players.write(owner, *open.record);
    }
}

Visit::Visit(Transaction& transaction, int player_id)
    : game(transaction.game),
      transaction(transaction),
      player_id(player_id),
      records(game, player_id),
      of_session(game, SessionStore::ownerOf(player_id)) {
    if (!player_id) return;
    player = game.players.load(player_id);
    stored = player.SerializeAsString();
    session = game.session(player_id);
    peer = session ? session->peer : nullptr;
}

Visit& Visit::other(int other_id) { return transaction.visit(other_id); }
void Visit::push(const Message& message) { messages.push_back(pack(message)); }
void Visit::reply(const Message& message) {
    messages.insert(messages.begin() + std::ptrdiff_t(reply_at.value_or(messages.size())), pack(message));
}
void Visit::tell(std::type_index type, const void* event) { game.duties.tell(*this, type, event); }
void Visit::tellAt(std::int64_t time, const Message& event) { game.calendar.note(time, player_id, event); }

Transaction::Transaction(World& game) : game(game), records(game, Players::everybody) {}

Visit& Transaction::visit(int player_id) {
    for (Visit& visit : visits) {
        if (player_id && visit.player_id == player_id) return visit;
    }
    if (!game.players.exists(player_id)) throw Refused{wire::NOT_FIND_PLAYER_DATA};
    return visits.emplace_back(*this, player_id);
}

Visit& Transaction::visitOfStranger(Peer& peer) {
    Visit& visit = visits.emplace_back(*this, 0);
    visit.peer = &peer;
    return visit;
}

void Transaction::mustLast() { game.database.mustLast(); }

void Transaction::store() {
    // Listeners may bring in further players, so `visits` can grow meanwhile.
    for (std::size_t i = 0; i < visits.size(); ++i) {
        Visit& visit = visits[i];
        if (visit.player_id && visit.player.SerializeAsString() != visit.stored) visit.tell(happened::Changed{});
    }
    for (Visit& visit : visits) {
        if (!visit.player_id) continue;
        if (visit.player.SerializeAsString() != visit.stored) {
            if (visit.session) visit.player.set_seen_at(visit.session->heard_at);
            game.players.store(visit.player);
        }
        visit.records.store();
        visit.of_session.store();
    }
    records.store();
    for (Visit& visit : visits) {
        if (visit.session) game.storedSessions.store(*visit.session, visit.messages, game.now());
    }
}

void Transaction::send() {
    for (const auto& work : stored_work) work();
    for (Visit& visit : visits) send(visit);
}

void Transaction::send(Visit& visit) {
    for (auto& [number, body] : visit.messages) {
        if (visit.session && Session::counts(number)) {
            visit.session->send(number, std::move(body));
        } else if (visit.peer) {
            visit.peer->send({std::uint16_t(number), 0, std::move(body)});
        }
    }
}
