#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/TemporaryFolder.h"
#include "engine/net/Connection.h"
#include "engine/net/Http.h"

class HttpServices;
class World;
struct Visit;
namespace save {
class Player;  // server/save.pb.h
}

// The real local server, game and HTTP services, in the test's own process: no sockets, and a clock that only the test
// moves.
class SteppedServer {
public:
    static constexpr std::int64_t usualStart = 1'715'742'000;  // Wednesday, 15 May 2024, noon in Seoul

    // `pace`: how many times as often as usual guests come.
    explicit SteppedServer(std::int64_t start = usualStart, int pace = 1, std::string edition = "Korea");
    ~SteppedServer();

    std::int64_t now() const { return start + static_cast<std::int64_t>(elapsed); }
    void advance(double seconds);

    // As after a kill: the players are stored, connections and sessions are gone.
    void stop();
    void restart();
    // With no player stored, and the clock set back to its start.
    void startOver();
    // The tables that it reads and the updates that it offers, from the next restart on.
    std::string tables = PROJECT_ROOT "/res/data", updates;
    World& world() const;  // server/world.h

    // What is stored of a player. An edit tells nobody: the client learns of it when it next asks or logs in.
    save::Player record(int player_id) const;
    void edit(int player_id, const std::function<void(save::Player&)>& change);
    // Lets something happen to a player by the server's own functions, also to what domains store beside the record. A
    // client that is logged in hears of it.
    void happen(int player_id, const std::function<void(Visit&)>& event);
    void give(int player_id, int prop_id, std::int64_t count);
    // Changes each player who is created from now on, before the client sees anything of the record.
    std::function<void(save::Player&)> newPlayers;

    // How things stand between one device and the server.
    struct Network {
        bool reachable = true;
        bool holdsRequests = false, holdsReplies = false;  // they wait on the way, and are lost with the connection
        int cuts = 0;
        std::function<bool()> refuses;     // asked for each request of a player in the game, whatever it may be
        std::vector<net::Frame> requests;  // that arrived; those sent again after a cut only once
    };
    // What is sent arrives with the link's next poll, and the answer with it. The network has to outlive the link.
    std::unique_ptr<net::Link> connect(Network& network);
    engine::HttpReply answer(const std::string& url, const std::optional<std::string>& form);

private:
    class Line;

    const TemporaryFolder folder;
    const std::int64_t start;
    const int pace;
    const std::string edition;
    double elapsed = 0;
    std::shared_ptr<World> running;
    std::unique_ptr<HttpServices> services;
};
