#include "SteppedServer.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <stdexcept>

#include "server/edition.h"
#include "server/http.h"
#include "server/props.h"
#include "server/world.h"

// One direction of a connection: messages arrive in the order in which they were sent.
class SteppedServer::Lane {
public:
    Lane(const SteppedServer& server, Network& network) : server(server), network(network) {}
    ~Lane() { clear(); }
    Lane(const Lane&) = delete;

    void send(const net::Frame& frame) {
        last = std::max(last, server.sinceMade + network.nextDelay());
        frames.emplace_back(last, frame);
        ++network.underWay;
    }
    std::optional<net::Frame> receive() {
        if (frames.empty() || frames.front().first > server.sinceMade) return {};
        net::Frame frame = std::move(frames.front().second);
        frames.pop_front();
        --network.underWay;
        return frame;
    }
    bool isEmpty() const { return frames.empty(); }
    void clear() {
        network.underWay -= static_cast<int>(frames.size());
        frames.clear();
    }

private:
    const SteppedServer& server;
    Network& network;
    std::deque<std::pair<double, net::Frame>> frames;  // with the time at which each is due
    double last = 0;
};

// One connection: a link for the client, a peer for the server.
class SteppedServer::Line : public net::Link {
public:
    Line(SteppedServer& server, Network& network)
        : server(server),
          network(network),
          world(server.running),
          cuts(network.cuts),
          toServer(server, network),
          toClient(server, network) {}
    ~Line() override { end(); }

    void poll(double) override {
        if (!network.reachable || network.cuts != cuts || world.expired()) {
            toClient.clear();
            end();
        }
        while (!peer.closed && !network.holdsRequests) {
            const auto frame = toServer.receive();
            if (!frame) break;
            deliver(*frame);
        }
    }
    State state() const override { return peer.closed && toClient.isEmpty() ? State::closed : State::open; }
    std::string reason() const override { return why; }
    void send(const net::Frame& frame) override {
        if (!peer.closed) toServer.send(frame);
    }
    std::optional<net::Frame> receive() override {
        if (network.holdsReplies) return {};
        return toClient.receive();
    }

private:
    struct End : Peer {
        explicit End(Lane& toClient) : toClient(&toClient) {}
        void send(const net::Frame& frame) override {
            if (!closed) toClient->send(frame);
        }
        void close() override { closed = true; }

        Lane* toClient;
        bool closed = false;
    };

    void deliver(const net::Frame& frame) {
        const Session* session = server.world().session(peer.player_id);
        if (!session || !frame.sequence || frame.sequence > session->received) network.requests.push_back(frame);
        if (frame.number == wire::game_cmd::CLogin) login = frame;
        try {
            session&& network.refuses&& network.refuses() ? refuse(frame) : server.world().receive(peer, frame);
        } catch (const BadMessage& error) {
            why = error.what();
            return end();
        }
        if (frame.number == wire::game_cmd::CCreatePlayer && peer.player_id && server.newPlayers) enterChanged();
    }

    // Handles the request like any other, except that its domain refuses it.
    void refuse(const net::Frame& frame) {
        auto& run = const_cast<Duties::Answer*>(server.world().duties.find(frame.number))->run;
        const auto usual = std::exchange(run, [](Visit&, const auto&) { throw Refused{wire::SERVER_ERROR}; });
        server.world().receive(peer, frame);
        run = usual;
    }

    // Changes the new player by `newPlayers`, and logs him in again. The client hears only of that login.
    void enterChanged() {
        server.world().lost(peer);
        server.edit(peer.player_id, server.newPlayers);
        toClient.clear();
        peer = End(toClient);
        server.world().receive(peer, login);
    }

    void end() {
        peer.close();
        toServer.clear();
        if (const auto alive = std::exchange(world, {}).lock()) alive->lost(peer);
    }

    SteppedServer& server;
    Network& network;
    std::weak_ptr<World> world;
    const int cuts;
    Lane toServer, toClient;
    End peer{toClient};
    net::Frame login;
    std::string why = "cut";
};

SteppedServer::SteppedServer(std::int64_t start, int pace, std::string edition)
    : start(start), pace(pace), edition(std::move(edition)) {
    restart();
}

SteppedServer::~SteppedServer() = default;

void SteppedServer::advance(double seconds) {
    const std::int64_t before = now();
    elapsed += seconds;
    sinceMade += seconds;
    if (running && now() != before) running->tick();
}

void SteppedServer::stop() {
    services.reset();
    running.reset();
}

void SteppedServer::restart() {
    stop();
    const EditionCustoms served(PROJECT_ROOT, *editionNamed(edition));
    running = std::make_shared<World>(World::Settings{.data = folder.path,
                                                      .root = root,
                                                      .clock = [this] { return now(); },
                                                      .pace = pace,
                                                      .zone = served.zone,
                                                      .seed = 1,
                                                      .language = served.language});
    services = std::make_unique<HttpServices>(
        *running, HttpServices::Settings{.update = updates, .listens = false, .inGame = [](const auto& work) {
                                             work();
                                             return true;
                                         }});
}

void SteppedServer::startOver() {
    stop();
    std::filesystem::remove_all(folder.path);
    std::filesystem::create_directory(folder.path);
    elapsed = 0;
    restart();
}

World& SteppedServer::world() const {
    if (!running) throw std::logic_error("the server is stopped");
    return *running;
}

save::Player SteppedServer::record(int player_id) const { return world().players.load(player_id); }

void SteppedServer::edit(int player_id, const std::function<void(save::Player&)>& change) {
    save::Player player = record(player_id);
    change(player);
    world().database.transaction([&] { world().players.store(player); });
}

void SteppedServer::happen(int player_id, const std::function<void(Visit&)>& event) {
    if (!world().happen(player_id, event)) throw std::logic_error("nothing happened to " + std::to_string(player_id));
}

void SteppedServer::give(int player_id, int prop_id, std::int64_t count) {
    happen(player_id, [&](Visit& visit) { ::give(visit, prop_id, count); });
}

std::unique_ptr<net::Link> SteppedServer::connect(Network& network) { return std::make_unique<Line>(*this, network); }

void SteppedServer::Network::forgetGivenUp() {
    std::erase_if(downloads, [](const auto& download) { return !download.second.wanted; });
    for (auto& [address, download] : downloads) download.wanted = false;
}

std::optional<engine::HttpReply> SteppedServer::answer(Network& network, const std::string& url,
                                                       const std::optional<std::string>& form) {
    const std::pair key(url, form.value_or(""));
    if (!network.reachable) {
        network.downloads.erase(key);
        return engine::HttpReply{.statusText = "no network"};
    }
    auto& download = network.downloads.try_emplace(key, sinceMade + network.nextDelay()).first->second;
    download.wanted = true;
    if (!download.reply && !network.holdsRequests && download.due <= sinceMade) {
        download.reply = answer(url, form);
        download.due = sinceMade + network.nextDelay();
    }
    if (!download.reply || network.holdsReplies || download.due > sinceMade) return {};
    auto reply = std::move(download.reply);
    network.downloads.erase(key);
    return reply;
}

engine::HttpReply SteppedServer::answer(const std::string& url, const std::optional<std::string>& form) {
    const auto path = url.find('/', url.find("//") + 2);
    if (!services || path == url.npos) return {.statusText = "nobody listens"};
    auto [status, body] = services->answer(url.substr(path), form);
    return {.status = status, .body = std::move(body)};
}
