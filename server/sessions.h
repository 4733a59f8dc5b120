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
    std::string key;  // digest of the secret with which the client resumes the session
    Peer* peer = nullptr;
    std::int64_t lost_at = 0;    // when the connection was lost, if there is no peer
    std::int64_t heard_at = 0;   // when the last request came
    net::Outbox outbox{};        // messages that the client may not have received yet
    std::uint32_t sent = 0;      // sequence of the last message that the client can have received
    std::uint32_t received = 0;  // sequence of the client's last request
    int greetedDay = 0;

    // Whether messages of this type get a sequence number. Those that open a session or keep its connection alive get
    // none.
    static bool counts(int number);
    void send(int number, std::string body);
    bool isOpenedBy(const std::string& secret) const;
    bool canGoOn(std::uint32_t client_received) const;
};

// The sessions in the database. The messages that a request causes are stored together with its changes. So whatever
// ends the server, the client gets the missing messages later, and nothing is done twice.
class SessionStore {
public:
    using Message = std::pair<int, std::string>;  // number and body

    // `tables` is the digest of the game's tables, which hold the prices.
    SessionStore(Database& database, const std::string& tables) : database(database), tables(tables) {}

    // Loads the sessions that the last run of the server has left. Sessions that began with other tables end, as their
    // clients would show other prices than the player pays.
    std::vector<Session> takeUp();
    // Stores a new session, and ends the player's earlier one.
    void begin(int player_id, const std::string& secret, std::int64_t now);
    // Stores the session with the messages that it is about to send.
    void store(const Session& session, const std::vector<Message>& messages, std::int64_t now);
    void end(int player_id);

    // The owner of the records that domains keep only as long as the session lasts: see Visit::passing().
    static int ownerOf(int player_id) { return -player_id; }

private:
    Session read(int player_id) const;

    Database& database;
    const std::string tables;
};
