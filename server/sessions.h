#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/Frame.h"

class Database;
class Peer;

// A player's stay in the game. It outlives a short loss of the connection, and a restart of the server.
struct Session {
    int player_id = 0;
    std::string key;  // digest of the text with which the client takes it up again
    Peer* peer = nullptr;
    std::int64_t lost_at = 0;    // while there is no peer
    std::int64_t heard_at = 0;   // when the last request came
    net::Outbox outbox{};        // what the client may not have yet
    std::uint32_t sent = 0;      // sequence of the last message that it can have
    std::uint32_t received = 0;  // and of its last request
    int greetedDay = 0;

    // The messages that open a session or keep its connection alive are outside of its order.
    static bool counts(int number);
    void send(int number, std::string body);
    bool isOpenedBy(const std::string& secret) const;
    bool canGoOn(std::uint32_t client_received) const;
};

// The sessions as the database keeps them. What a request sends is stored together with what it changes, so whatever
// ends the server, the client gets the rest and nothing is done twice.
class SessionStore {
public:
    using Message = std::pair<int, std::string>;  // number and body

    // `tables`: the digest of those that the server sells by.
    SessionStore(Database& database, const std::string& tables) : database(database), tables(tables) {}

    // Takes up those that a server before this one has left. Where it sold by other tables they are over: their clients
    // would show other prices than they pay.
    std::vector<Session> takeUp();
    // An earlier one of the player is over.
    void begin(int player_id, const std::string& secret, std::int64_t now);
    // With what it is about to send.
    void store(const Session& session, const std::vector<Message>& messages, std::int64_t now);
    void end(int player_id);

    // Owns what the domains remember for as long as the session lasts: see Visit::passing.
    static int ownerOf(int player_id) { return -player_id; }

private:
    Session read(int player_id) const;

    Database& database;
    const std::string tables;
};
