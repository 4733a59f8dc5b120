#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <utility>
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

    std::int64_t now() const { return start + static_cast<std::int64_t>(elapsed) + ahead; }
    std::int64_t uptime() const { return static_cast<std::int64_t>(sinceMade); }
    std::int64_t ahead = 0;  // seconds by which the server's clock is wrong
    void advance(double seconds);

    // Stop or restart the server as if it had been killed: all that was stored is there, and the connections are gone.
    void stop();
    void restart();
    // Starts again with no player stored, and with the clock set back to its start.
    void startOver();
    // The project's folder that it serves and the updates that it offers, from the next restart on.
    std::string root = PROJECT_ROOT, updates;
    World& world() const;  // server/world.h

    // What is stored of a player. An edit tells nobody: the client learns of it when it next asks or logs in.
    save::Player record(int player_id) const;
    void edit(int player_id, const std::function<void(save::Player&)>& change);
    // Changes a player by the server's own functions, including what domains store beside the record. A client that is
    // logged in hears of the changes.
    void happen(int player_id, const std::function<void(Visit&)>& event);
    void give(int player_id, int prop_id, std::int64_t count);
    // Changes each player who is created from now on, before the client sees anything of the record.
    std::function<void(save::Player&)> newPlayers;

    // The network between one device and the server.
    struct Network {
        // How many seconds a message takes in either direction. Without a delay, a request arrives with the next poll,
        // and its answer at once.
        struct Delay {
            double shortest = 0, longest = 0;
        } delay;
        bool reachable = true;
        bool holdsRequests = false, holdsReplies = false;  // they wait on the way, and are lost with the connection
        int cuts = 0;
        std::function<bool()> refuses;     // whether to refuse; asked for each request of a player in the game
        std::vector<net::Frame> requests;  // the requests that arrived; one that was sent again after a cut counts once

        // Whether nothing is under way, and all that was asked over HTTP is answered.
        bool isQuiet() const { return underWay == 0 && downloads.empty(); }
        // Drops the HTTP requests that the client has given up: those that it hasn't repeated in its last frame. Called
        // after each frame.
        void forgetGivenUp();

    private:
        friend SteppedServer;
        struct Download {
            double due;  // at the server, then back at the client
            std::optional<engine::HttpReply> reply{};
            bool wanted = true;
        };
        double nextDelay() { return std::uniform_real_distribution(delay.shortest, delay.longest)(dice); }

        std::minstd_rand dice;
        int underWay = 0;                                                   // messages of the game
        std::map<std::pair<std::string, std::string>, Download> downloads;  // by address and form
    };
    // The network has to outlive the link.
    std::unique_ptr<net::Link> connect(Network& network);
    // Asks the HTTP services over this network. Call it in each frame until the answer is there.
    std::optional<engine::HttpReply> answer(Network& network, const std::string& url,
                                            const std::optional<std::string>& form);

    // Asks the HTTP services without a network, and so gets the answer at once.
    engine::HttpReply answer(const std::string& url, const std::optional<std::string>& form);

private:
    class Lane;
    class Line;

    const engine::TemporaryFolder folder;
    const std::int64_t start;
    const int pace;
    const std::string edition;
    double elapsed = 0;
    double sinceMade = 0;  // never set back, unlike `elapsed`
    std::shared_ptr<World> running;
    std::unique_ptr<HttpServices> services;
};
