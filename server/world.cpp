#include "server/world.h"

#include <openssl/rand.h>

#include <iostream>

#include "server/missions.h"

namespace {

constexpr int KEEP_SESSION = 600;    // seconds without a connection
constexpr int KEEP_MESSAGES = 2000;  // for a client that has not said yet what it received
constexpr int SECONDS_A_DAY = 86400;

// Sequences belong to the messages of a session, not to those that open it or keep its connection alive.
bool hasSequence(int number) {
    return number != wire::game_cmd::SLogin && number != wire::game_cmd::SReconnect &&
           number != wire::game_cmd::SHeartBeat;
}

}  // namespace

const Answers::Answer* Answers::find(int number) {
    const auto found = answers.find(number);
    if (found != answers.end()) return &found->second;

    const std::string name = wire::game_cmd::Id_Name(wire::game_cmd::Id(number));
    if (!name.starts_with('C')) return nullptr;
    wire::game_cmd::Id reply = wire::game_cmd::NONE;
    wire::game_cmd::Id_Parse("S" + name.substr(1), &reply);
    return &(answers[number] = {{}, reply, false});
}

World::World(const Settings& settings)
    : settings(settings), tables(settings.tables), database(settings.data), players(database) {
    for (const auto add :
         {answerLogin, answerPlayer, answerProps, answerRestaurant, answerGuests, answerAdorns, answerMenus, answerPets,
          answerMissions, answerMails, answerShops, answerSign, answerChat, answerLeague}) {
        add(answers);
    }
    if (const auto missing = tables.missing(); !missing.empty()) {
        std::cerr << "No rows in" << missing << ": what they list is missing in the game." << std::endl;
    }
}

void World::receive(Peer& peer, const net::Frame& frame) {
    const auto* answer = answers.find(frame.number);
    const std::string name = wire::game_cmd::Id_Name(wire::game_cmd::Id(frame.number));
    if (!answer) throw BadMessage("message " + std::to_string(frame.number) + " is no request");
    Session* current = session(peer.player_id);
    if (!current && !answer->before_login) throw BadMessage(name + " before the login");

    if (current && frame.sequence) {
        if (frame.sequence <= current->received) return;  // sent again after a lost connection, but it had arrived
        if (frame.sequence != current->received + 1) throw BadMessage(name + " out of sequence");
        current->received = frame.sequence;
    }

    const auto request = wire::newMessage(frame.number);
    if (!request->ParseFromString(frame.body)) throw BadMessage("broken " + name);

    Visit visit{*this, &peer, current};
    try {
        if (!answer->run) throw Refused{wire::NOT_OPEN};
        if (current) {
            change(visit, [&] { answer->run(visit, *request); });
        } else {
            answer->run(visit, *request);
        }
    } catch (const BadMessage&) {
        throw;
    } catch (const Refused& refused) {
        refuse(visit, *answer, refused.code);
    } catch (const std::exception& error) {
        std::cerr << name << ": " << error.what() << std::endl;
        refuse(visit, *answer, wire::SERVER_ERROR);
    }
    send(visit);
    if (current || !peer.player_id) return;
    for (const auto& missed : session(peer.player_id)->outbox.unacknowledged()) peer.send(missed);
}

void World::happen(Session& session, const std::function<void(Visit&)>& event) {
    Visit visit{*this, session.peer, &session};
    try {
        change(visit, [&] { event(visit); });
        send(visit);
    } catch (const std::exception& error) {
        std::cerr << error.what() << std::endl;
    }
}

void World::change(Visit& visit, const std::function<void()>& work) {
    database.transaction([&] {
        visit.player = players.load(visit.session->player_id);
        const std::string before = visit.player.SerializeAsString();
        work();
        if (visit.player.SerializeAsString() == before) return;
        checkMissions(visit);
        visit.player.set_seen_at(now());
        players.store(visit.player);
    });
}

void World::refuse(Visit& visit, const Answers::Answer& answer, wire::error_message code) {
    visit.messages.clear();
    visit.after_reply.clear();
    const auto reply = wire::newMessage(answer.reply);
    if (!reply) return;
    if (const auto* ret = reply->GetDescriptor()->FindFieldByName("ret")) {
        reply->GetReflection()->SetInt32(reply.get(), ret, code);
    }
    visit.reply(*reply);
}

void World::send(Visit& visit) {
    for (auto* messages : {&visit.messages, &visit.after_reply}) {
        for (auto& [number, body] : *messages) {
            if (visit.session && hasSequence(number)) {
                send(*visit.session, number, std::move(body));
            } else {
                visit.peer->send({std::uint16_t(number), 0, std::move(body)});
            }
        }
    }
}

void World::lost(Peer& peer) {
    Session* current = session(peer.player_id);
    if (!current || current->peer != &peer) return;
    current->peer = nullptr;
    current->lost_at = now();
}

void World::tick() {
    std::erase_if(sessions, [this](const auto& entry) {
        return !entry.second.peer && entry.second.lost_at + KEEP_SESSION < now();
    });
    for (auto& [player_id, session] : sessions) {
        if (session.business && session.guests.isDue(now())) happen(session, runRestaurant);
    }
}

Session& World::enter(int player_id, Peer& peer) {
    if (Session* older = session(player_id); older && older->peer) {
        wire::SKickOff kick;
        kick.set_reason(wire::LOGGED_IN_ELSEWHERE);
        push(*older, kick);
        leave(*older);
    }
    peer.player_id = player_id;
    return sessions[player_id] = {player_id, newSecret(), &peer};
}

void World::resume(Session& session, Peer& peer) {
    if (session.peer) leave(session);  // the server has not noticed yet that this connection is dead
    session.peer = &peer;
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

void World::push(Session& session, const google::protobuf::Message& message) {
    auto [number, body] = Visit::pack(message);
    send(session, number, std::move(body));
}

void World::pushToAll(const google::protobuf::Message& message) {
    for (auto& [player_id, session] : sessions) push(session, message);
}

void World::send(Session& session, int number, std::string body) {
    const auto& frame = session.outbox.add(number, std::move(body));
    if (session.peer) session.peer->send(frame);
    session.outbox.limit(KEEP_MESSAGES);
}

int World::today(int hour) const { return int((now() + 2 + (settings.zone - hour) * 3600) / SECONDS_A_DAY); }

std::string newSecret() {
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("no randomness for a key");
    std::string text;
    for (const unsigned char byte : bytes) {
        for (const int digit : {byte >> 4, byte & 15}) text += "0123456789abcdef"[digit];
    }
    return text;
}
