#pragma once

#include <any>
#include <cstdint>
#include <filesystem>
#include <map>
#include <random>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "engine/text/Catalogue.h"
#include "server/activity_calendar.h"
#include "server/calendar.h"
#include "server/domain.h"
#include "server/players.h"
#include "server/players_file.h"
#include "server/sessions.h"
#include "server/tables.h"
#include "server/visit.h"

// A connection as the game sees it.
class Peer {
public:
    virtual ~Peer() = default;
    virtual void send(const net::Frame& frame) = 0;
    // Ends the connection once everything is sent.
    virtual void close() = 0;

    wire::CLogin login;  // what the client said about itself
    Account account;
    int player_id = 0;  // 0 = not in the game yet
};

// Thrown when the connection has to end, usually because the client has sent something that ours never sends.
struct BadMessage : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The game without its network: answers requests, keeps the players and their sessions.
class World {
public:
    struct Settings {
        std::filesystem::path data;           // folder of the players
        std::filesystem::path root;           // of the project, with the static tables and the activities
        std::function<std::int64_t()> clock;  // Unix seconds
        int pace = 1;                         // how many times as often as usual guests come
        int zone = 9;                         // hours that the players' clock is ahead of UTC
        std::uint32_t seed = 0;               // of the dice; 0 = any
        engine::Catalogue language = {};      // of all that the server writes
    };
    explicit World(const Settings& settings);

    // Answers one request. Throws BadMessage when the connection has to end.
    void receive(Peer& peer, const net::Frame& frame);
    void lost(Peer& peer);
    // What happens without a request; called once a second.
    void tick();

    // Starts the player's session on this connection. His session on any other connection ends.
    void enter(int player_id, Peer& peer, const std::string& secret);
    void resume(Session& session, Peer& peer);
    Session* session(int player_id);
    // When the player was last in the game. A device that sleeps keeps its session, but nobody plays on it.
    std::int64_t lastHeardOf(const save::Player& player);
    // Runs something that no request causes, in a transaction of its own. False, with a line in the log, if it threw.
    // Never call this from within a request, which already has its transaction.
    bool happen(const std::function<void(Transaction&)>& event);
    bool happen(int player_id, const std::function<void(Visit&)>& event);
    // Like happen(), but without a transaction.
    static bool attempt(const std::function<void()>& work);
    // Tells the domains of the new day, if the player hasn't been in the game today.
    static void greetDay(Visit& visit);

    std::int64_t now() const { return settings.clock(); }
    // The day on the players' clock, counted from 1970; a new one begins at `hour`. It begins a little early, since the
    // client asks for the new day exactly on time.
    int today(int hour = 0) const { return dayOf(now() + early, hour); }
    int dayOf(std::int64_t time, int hour = 0) const;
    static constexpr int early = 2;  // seconds
    int random(int from, int to) { return std::uniform_int_distribution(from, to)(dice); }

    // Translates a Korean text into the edition's language. Tables and letters are translated without this call.
    std::string say(const std::string& text) const { return settings.language(text); }

    // What a domain keeps in memory for all players. If a request is undone, changes to this stay.
    template <class State>
    State& passing() {
        std::any& state = states[typeid(State)];
        return state.has_value() ? std::any_cast<State&>(state) : state.emplace<State>();
    }

    const Settings settings;
    const Tables tables;
    const ActivityCalendar activities;
    PlayersFile database;
    Players players;
    SessionStore storedSessions;
    Duties duties;
    Calendar calendar;

private:
    friend class Transaction;

    void transact(const std::function<void(Transaction&)>& work);
    // Answers the request. False if that is impossible now, and the client can send it again.
    bool answer(Peer& peer, const Duties::Answer& answer, const google::protobuf::Message& request, bool isCounted);
    void refuse(Peer& peer, const Duties::Answer& answer, wire::error_message code);
    void beginDay(Session& session);
    void noticeSleep(Session& session);
    void endSession(int player_id);
    void endLostSessions();
    static void leave(Session& session);

    std::unordered_map<int, Session> sessions;  // by player; each has its entry in storedSessions
    std::map<std::type_index, std::any> states;
    std::mt19937 dice{settings.seed ? settings.seed : std::random_device{}()};
};
