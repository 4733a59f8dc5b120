#include "server/world.h"

#include "rules/Days.h"
#include "server/dates.h"
#include "server/report.h"
#include "server/secrets.h"

namespace {

constexpr int keepSession = 600;           // seconds without a connection
constexpr int longestSilence = 60;         // seconds; a client that is awake sends heartbeats more often
constexpr std::size_t longestText = 4096;  // bytes in any text of a request
constexpr int longestList = 4096;          // entries in any list of a request

// Whether all texts and lists in a request have a sensible length, so that no domain has to check that.
bool isModest(const google::protobuf::Message& message) {
    using Field = google::protobuf::FieldDescriptor;
    const auto& read = *message.GetReflection();
    std::vector<const Field*> fields;
    read.ListFields(message, &fields);
    for (const Field* field : fields) {
        const bool list = field->is_repeated();
        const int count = list ? read.FieldSize(message, field) : 1;
        if (count > longestList) return false;
        for (int i = 0; i < count; ++i) {
            if (field->cpp_type() == Field::CPPTYPE_STRING) {
                const auto text = list ? read.GetRepeatedString(message, field, i) : read.GetString(message, field);
                if (text.size() > longestText) return false;
            } else if (field->cpp_type() == Field::CPPTYPE_MESSAGE) {
                if (!isModest(list ? read.GetRepeatedMessage(message, field, i) : read.GetMessage(message, field)))
                    return false;
            }
        }
    }
    return true;
}

}  // namespace

World::World(const Settings& settings)
    : settings(settings),
      tables(settings.root / "res" / "data", settings.language),
      activities(settings.root, settings.zone),
      database(settings.data),
      players(database),
      storedSessions(database, tables.digest),
      calendar(*this) {
    for (const auto& fault : activities.faults) report(fault);
    database.transaction([this] {
        for (Session& session : storedSessions.takeUp()) sessions[session.player_id] = std::move(session);
    });
    // Must run before anybody reconnects. If a backup was restored, its old sessions would otherwise make the server
    // tell players that another device has logged in.
    endLostSessions();
    calendar.catchUp();  // what has ended is settled before anybody begins the next round
    for (const auto& [player_id, session] : sessions)
        happen(player_id, [](Visit& visit) { visit.tell(happened::ServerRestarted{}); });
}

void World::receive(Peer& peer, const net::Frame& frame) {
    const auto* answer = duties.find(frame.number);
    const std::string name = wire::game_cmd::Id_Name(wire::game_cmd::Id(frame.number));
    Session* current = session(peer.player_id);
    if (!current && answer && !answer->before_login) throw BadMessage(name + " before the login");

    if (current && frame.sequence) {
        if (frame.sequence <= current->received) return;  // sent again after a lost connection, but it had arrived
        if (frame.sequence != current->received + 1) {
            // A power cut has undone requests that the server had already confirmed: only a new login helps.
            endSession(std::exchange(peer.player_id, 0));
            throw BadMessage(name + " out of sequence");
        }
        current->received = frame.sequence;
    }
    // An unknown request is counted all the same: otherwise a client that is newer than the server would send it again
    // on every new connection.
    if (!answer) throw BadMessage("message " + std::to_string(frame.number) + " is no request");

    const auto request = wire::newMessage(frame.number);
    if (!request->ParseFromString(frame.body)) throw BadMessage("broken " + name);
    request->DiscardUnknownFields();  // or they would be stored and passed on with what is copied from it

    calendar.catchUp();
    if (current) {
        beginDay(*current);
        noticeSleep(*current);
    }
    if (!this->answer(peer, *answer, *request, current && frame.sequence)) {
        --current->received;
        throw BadMessage(name + " has to wait");
    }
    if (current || !peer.player_id) return;
    for (const auto& missed : session(peer.player_id)->outbox.unacknowledged()) peer.send(missed);
}

bool World::answer(Peer& peer, const Duties::Answer& answer, const google::protobuf::Message& request,
                   bool isCounted) try {
    if (!answer.run) throw Refused{wire::NOT_OPEN};
    if (!isModest(request)) throw Refused{wire::BAD_REQUEST};
    transact([&](Transaction& transaction) {
        answer.run(peer.player_id ? transaction.visit(peer.player_id) : transaction.visitOfStranger(peer), request);
    });
    return true;
} catch (const BadMessage&) {
    throw;
} catch (const Refused& refused) {
    refuse(peer, answer, refused.code);
    return true;
} catch (const std::exception& error) {
    const bool isForNow = dynamic_cast<const Database::Unavailable*>(&error);
    report((isForNow ? "" : request.GetDescriptor()->name() + ": ") + error.what());
    // Some replies have no field for an error code. An empty one would say that there is nothing: no pets, no friends,
    // no guest who pays.
    if (isForNow && isCounted && !answer.hasCode()) return false;
    refuse(peer, answer, wire::SERVER_ERROR);
    return true;
}

void World::refuse(Peer& peer, const Duties::Answer& answer, wire::error_message code) {
    const auto reply = wire::newMessage(answer.reply);
    if (!reply) return;
    if (const auto* ret = reply->GetDescriptor()->FindFieldByName("ret")) {
        reply->GetReflection()->SetInt32(reply.get(), ret, code);
    }
    Transaction refusal(*this);
    Visit& visit = refusal.visitOfStranger(peer);
    visit.session = session(peer.player_id);
    visit.reply(*reply);
    // Even if the disk is full, the player is told that it can't be done.
    attempt([&] { database.transaction([&] { refusal.store(); }); });
    refusal.send();
}

void World::transact(const std::function<void(Transaction&)>& work) {
    Transaction transaction(*this);
    database.transaction([&] {
        work(transaction);
        transaction.store();
    });
    transaction.send();
}

bool World::attempt(const std::function<void()>& work) try {
    work();
    return true;
} catch (const std::exception& error) {
    report(error.what());
    return false;
}

bool World::happen(const std::function<void(Transaction&)>& event) {
    return attempt([&] { transact(event); });
}

bool World::happen(int player_id, const std::function<void(Visit&)>& event) {
    return happen([&](Transaction& transaction) { event(transaction.visit(player_id)); });
}

void World::beginDay(Session& session) {
    const int day = today();
    if (session.greetedDay != day && happen(session.player_id, greetDay)) session.greetedDay = day;
}

void World::noticeSleep(Session& session) {
    const auto silence = now() - std::exchange(session.heard_at, now());
    if (silence <= longestSilence) return;
    happen(session.player_id, [=](Visit& visit) { visit.tell(happened::WokeUp{silence}); });
}

void World::greetDay(Visit& visit) {
    const happened::NewDay change{visit.player.day(), visit.game.today()};
    if (change.today == change.before) return;
    visit.player.set_day(change.today);
    visit.tell(change);
}

void World::lost(Peer& peer) {
    Session* current = session(peer.player_id);
    if (!current || current->peer != &peer) return;
    current->peer = nullptr;
    current->lost_at = now();
}

void World::endSession(int player_id) {
    happen([&](Transaction&) { storedSessions.end(player_id); });
    sessions.erase(player_id);
}

void World::endLostSessions() {
    std::vector<int> over;
    for (const auto& [player_id, session] : sessions) {
        if (!session.peer && isOver(session.lost_at + keepSession, now(), 2 * keepSession)) over.push_back(player_id);
    }
    for (const int player_id : over) endSession(player_id);
}

void World::tick() {
    endLostSessions();
    database.keep();
    calendar.catchUp();
    for (auto& [player_id, session] : sessions) {
        beginDay(session);
        for (const auto& watch : duties.watches) {
            bool isDue = false;
            attempt([&] { isDue = watch.is_due(players, player_id, now()); });
            if (isDue) happen(player_id, watch.run);
        }
    }
}

void World::enter(int player_id, Peer& peer, const std::string& secret) {
    if (Session* older = session(player_id); older && older->peer) {
        wire::SKickOff kick;
        kick.set_reason(wire::LOGGED_IN_ELSEWHERE);
        older->send(wire::numberOf<wire::SKickOff>(), kick.SerializeAsString());
        leave(*older);
    }
    peer.player_id = player_id;
    sessions[player_id] = {.player_id = player_id, .key = digestOf(secret), .peer = &peer, .heard_at = now()};
}

void World::resume(Session& session, Peer& peer) {
    if (session.peer) leave(session);  // the server has not noticed yet that this connection is dead
    session.peer = &peer;
    session.sent = session.outbox.last();
    peer.player_id = session.player_id;
}

void World::leave(Session& session) {
    session.peer->player_id = 0;
    session.peer->close();
    session.peer = nullptr;
}

Session* World::session(int player_id) {
    const auto found = sessions.find(player_id);
    return found == sessions.end() ? nullptr : &found->second;
}

std::int64_t World::lastHeardOf(const save::Player& player) {
    const Session* current = session(player.info().player_id());
    return current ? current->heard_at : player.seen_at();
}

int World::dayOf(std::int64_t time, int hour) const {
    return days::dayOf(time + (settings.zone - hour) * secondsAnHour);
}
