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

// The number of a message type. Throws, naming the type, if it was never given one.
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

// One player's part in a request or another event, with everything that the domains' code may use. What this code
// changes and sends takes effect only if the whole transaction succeeds.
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
    // What a domain remembers only as long as the player's session lasts.
    template <class Record>
    Record& passing() {
        return static_cast<Record&>(of_session.open(Record::default_instance()));
    }
    // What a domain stores once for all players.
    template <class Record>
    Record& shared();
    // The visit of another player, in the game or not.
    Visit& other(int player_id);

    // Sends a message to the player's client. Nothing is sent if he is not in the game.
    void push(const Message& message);
    void reply(const Message& message);
    // Puts the reply here, before everything that is pushed from now on. Without this call, the reply comes last.
    void placeReply() { reply_at = messages.size(); }

    // Tells every domain that listens, at once. Events that concern several domains are in server/happened.h.
    template <class Event>
    void tell(const Event& event) {
        tell(typeid(Event), &event);
    }
    void tell(std::type_index type, const void* event);
    // Like tell(), but at `time`, or as soon afterwards as the server runs; the player need not be in the game. The
    // event can't be cancelled, so listeners must check that it still applies.
    void tellAt(std::int64_t time, const Message& event);

private:
    friend class Transaction;
    using Packed = SessionStore::Message;

    std::string stored;  // the player, as it was read
    Records records, of_session;
    std::vector<Packed> messages;
    std::optional<std::size_t> reply_at;
};

// Everything that one request or another event does, to any number of players. It is stored completely or not at all,
// and messages are sent afterwards.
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
    // For work that can't be undone. It runs once everything is stored, before anything is sent.
    void onceStored(std::function<void()> work) { stored_work.push_back(std::move(work)); }
    // Makes sure that not even a power cut undoes this transaction. For what was paid for, or has changed hands.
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
