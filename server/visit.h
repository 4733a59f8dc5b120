#pragma once

#include <deque>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "error_message.pb.h"
#include "server/save.pb.h"
#include "server/sessions.h"

class Peer;
class Transaction;
class World;

// Of a message; throws, naming it, when it was never given one.
int numberOnWire(const google::protobuf::Descriptor& type);

// Thrown when a request is not granted: the client gets the reply with this code and nothing else.
struct Refused : std::exception {
    explicit Refused(wire::error_message code) : code(code) {}
    const char* what() const noexcept override { return wire::error_message_Name(code).c_str(); }
    wire::error_message code;
};

// The records that the domains keep of one owner, one of each type: read when first asked for, stored when changed.
class Records {
public:
    using Message = google::protobuf::Message;

    Records(World& game, int owner) : game(game), owner(owner) {}
    Message& open(const Message& type);
    void store();

private:
    struct Open {
        std::unique_ptr<Message> record;
        std::string stored;
    };
    World& game;
    int owner;
    std::map<const Message*, Open> records;
};

// One player's part in a request, or in something else that happens, and all it may work with. What it changes and
// sends takes effect only when the whole transaction succeeds.
struct Visit {
    using Message = google::protobuf::Message;

    Visit(Transaction& transaction, int player_id);
    Visit(const Visit&) = delete;

    World& game;
    Transaction& transaction;
    const int player_id;         // 0 before the login
    Peer* peer = nullptr;        // absent while there is no connection
    Session* session = nullptr;  // absent for a player who is not in the game
    save::Player player;         // what all domains work with

    // What a domain stores of this player: any message of its server/<domain>_save.proto. Empty at first.
    template <class Record>
    Record& saved() {
        return static_cast<Record&>(records.open(Record::default_instance()));
    }
    // What it remembers only for as long as the player's session lasts.
    template <class Record>
    Record& passing() {
        return static_cast<Record&>(of_session.open(Record::default_instance()));
    }
    // The same two for what all players share, and for any other player, in the game or not.
    template <class Record>
    Record& shared();
    Visit& other(int player_id);

    // For a player who is not in the game, nothing is sent.
    void push(const Message& message);
    void reply(const Message& message);
    // Keeps the reply a place here, before what is pushed from now on. Without it, the reply comes last.
    void placeReply() { reply_at = messages.size(); }

    // Tells every domain that listens, at once. The events of common interest stand in server/happened.h.
    template <class Event>
    void tell(const Event& event) {
        tell(typeid(Event), &event);
    }
    void tell(std::type_index type, const void* event);
    // Has such a message told at that time, once, whether the player is in the game or not; or as soon after
    // as the server runs. It can't be called off: who hears it looks whether it still holds.
    void tellAt(std::int64_t time, const Message& event);

private:
    friend class Transaction;
    using Packed = SessionStore::Message;

    std::string stored;  // the player, as it was read
    Records records, of_session;
    std::vector<Packed> messages;
    std::optional<std::size_t> reply_at;
};

// All that one request or happening does, to however many players: stored whole or not at all, and sent afterwards.
class Transaction {
public:
    explicit Transaction(World& game);

    // Always the same visit for the same player. Refuses with NOT_FIND_PLAYER_DATA when there is no such player.
    Visit& visit(int player_id);
    // What a domain stores once for all players.
    template <class Record>
    Record& shared() {
        return static_cast<Record&>(records.open(Record::default_instance()));
    }
    // For what can't be taken back. It is done once all is stored, before anything is sent.
    void onceStored(std::function<void()> work) { stored_work.push_back(std::move(work)); }
    // For what was paid for, or has changed hands: not even a power cut takes it.
    void mustLast();

    World& game;

private:
    friend class World;
    friend struct Visit;

    Visit& visitOfStranger(Peer& peer);
    void store();
    void send();
    void send(Visit& visit);

    std::deque<Visit> visits;
    Records records;
    std::vector<std::function<void()>> stored_work;
};

template <class Record>
Record& Visit::shared() {
    return transaction.shared<Record>();
}
