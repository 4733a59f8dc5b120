#include "server/server.h"

#include <algorithm>
#include <boost/asio.hpp>
#include <csignal>
#include <ctime>
#include <future>

#include "server/edition.h"
#include "server/http.h"
#include "server/report.h"
#include "server/world.h"

namespace asio = boost::asio;
using asio::ip::tcp;
using Error = boost::system::error_code;

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::size_t maxRequest = 1 << 20;
constexpr std::size_t maxUnread = 256 << 10;  // who leaves more than this unread is not answered any more
constexpr std::size_t maxUnsent = 4 << 20;    // and is cut off at this, whatever others send him
constexpr int requestsATurn = 4;              // of one client, before the others get theirs
constexpr std::size_t mostConnections = 256;
constexpr auto mostIdle = std::chrono::seconds(20);

// One client. It lives as long as one of its handlers waits for something.
class Connection : public Peer, public std::enable_shared_from_this<Connection> {
public:
    Connection(World& game, tcp::socket accepted) : game(game), socket(std::move(accepted)) {
        socket.set_option(tcp::no_delay(true));
    }
    ~Connection() override { game.lost(*this); }

    // It never asked for anything, or was asked to leave and doesn't.
    bool isIdle() const { return (closing || !hasAsked) && Clock::now() - idleSince > mostIdle; }
    // Who is in the game goes last, and who spoke last after others.
    auto importance() const { return std::pair(player_id != 0, heardAt); }

    void read() {
        socket.async_read_some(asio::buffer(chunk), [self = shared_from_this()](Error error, std::size_t size) {
            if (error) return self->end();
            self->receive({self->chunk.data(), size});
        });
    }

    void send(const net::Frame& frame) override {
        if (closing) return;
        unsent += net::encode(frame);
        if (unsent.size() > maxUnsent) return end();
        write();
    }

    // The other end still gets what was sent. Until it hangs up, what it says goes unheard.
    void close() override {
        closing = true;
        idleSince = Clock::now();
        write();
    }

    void end() {
        closing = true;
        Error ignored;
        socket.close(ignored);
    }

private:
    void receive(std::string_view bytes) {
        if (closing) {
            unheard += bytes.size();
            return unheard > maxRequest ? end() : read();
        }
        heardAt = Clock::now();
        frames.add(bytes);
        answer();
    }

    void answer() {
        try {
            for (int count = 0; count < requestsATurn && !closing; ++count) {
                if (unsent.size() + sending.size() > maxUnread) {
                    waitsForReader = true;
                    return;
                }
                const auto frame = frames.next();
                if (frames.broken()) throw BadMessage("a message is too long");
                if (!frame) return read();
                hasAsked = true;
                game.receive(*this, *frame);
            }
        } catch (const BadMessage& error) {
            report(std::string("connection ended: ") + error.what());
            close();
        }
        if (closing) return read();
        asio::post(socket.get_executor(), [self = shared_from_this()] { self->answer(); });
    }

    void write() {
        if (!sending.empty()) return;
        Error ignored;
        if (unsent.empty()) {
            if (closing) socket.shutdown(tcp::socket::shutdown_send, ignored);
            return;
        }
        std::swap(sending, unsent);
        asio::async_write(socket, asio::buffer(sending), [self = shared_from_this()](Error error, std::size_t) {
            self->sending.clear();
            if (error) return self->end();
            self->write();
            if (std::exchange(self->waitsForReader, false)) self->answer();
        });
    }

    World& game;
    tcp::socket socket;
    std::array<char, 16 << 10> chunk;
    net::FrameReader frames{maxRequest};
    std::string unsent;  // waits until `sending` is written
    std::string sending;
    bool waitsForReader = false;  // before it is answered further
    bool hasAsked = false, closing = false;
    std::size_t unheard = 0;
    Clock::time_point idleSince = Clock::now(), heardAt = idleSince;
};

}  // namespace

struct Server::Network {
    explicit Network(const Settings& settings)
        : settings(settings),
          edition(settings.root, servedEdition()),
          game({.data = settings.data,
                .root = settings.root,
                .clock = [offset = settings.clock_offset] { return std::time(nullptr) + offset; },
                .pace = settings.pace,
                .zone = edition.zone,
                .language = edition.language}),
          acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), settings.port)),
          http(game, services()) {
        signals.async_wait([this](Error error, int) {
            if (!error) io.stop();
        });
        accept();
        tick();
    }

    HttpServices::Settings services() {
        const int port = acceptor.local_endpoint().port();
        return {.update = settings.update,
                .game_host = settings.public_host.empty() ? "127.0.0.1" : settings.public_host,
                .game_port = settings.public_host.empty() ? port : settings.public_port,
                .port = settings.http_port,
                .inGame = [this](std::function<void()> work) { return inGame(std::move(work)); }};
    }

    void accept() {
        accepting = true;
        acceptor.async_accept([this](Error error, tcp::socket socket) {
            accepting = !error;
            if (error) return;  // out of sockets, as a rule: the next tick tries again
            makeRoom();
            const auto connection = std::make_shared<Connection>(game, std::move(socket));
            connections.push_back(connection);
            connection->read();
            accept();
        });
    }

    // However many come and stay, the next one gets in.
    void makeRoom() {
        std::erase_if(connections, [](const auto& connection) { return connection.expired(); });
        if (connections.size() < mostConnections) return;
        const auto importance = [](const auto& connection) { return connection.lock()->importance(); };
        const auto least = std::ranges::min_element(connections, {}, importance);
        least->lock()->end();
        connections.erase(least);
    }

    void endIdle() {
        for (const auto& known : connections)
            if (const auto connection = known.lock(); connection && connection->isIdle()) connection->end();
    }

    // On a thread of the HTTP services, while the game has its own. A game that is stopping leaves it undone.
    bool inGame(std::function<void()> work) {
        auto done = asio::post(io, std::packaged_task<void()>(std::move(work)));
        for (int tenths = 0; tenths < 50 && !io.stopped(); ++tenths) {
            if (done.wait_for(std::chrono::milliseconds(100)) != std::future_status::ready) continue;
            done.get();
            return true;
        }
        return false;
    }

    void tick() {
        timer.expires_after(std::chrono::seconds(1));
        timer.async_wait([this](Error error) {
            if (error) return;
            if (settings.parent && kill(settings.parent, 0) != 0) return io.stop();
            if (!accepting) accept();
            endIdle();
            game.tick();
            tick();
        });
    }

    const Settings settings;
    const EditionCustoms edition;
    World game;  // outlives the connections, which io holds
    std::vector<std::weak_ptr<Connection>> connections;
    asio::io_context io;
    tcp::acceptor acceptor;
    asio::steady_timer timer{io};
    asio::signal_set signals{io, SIGTERM, SIGINT};
    bool accepting = false;
    HttpServices http;
};

Server::Server(const Settings& settings) : network(std::make_unique<Network>(settings)) {}
Server::~Server() = default;
int Server::port() const { return network->acceptor.local_endpoint().port(); }
int Server::httpPort() const { return network->http.port(); }
void Server::run() { network->io.run(); }
void Server::stop() { network->io.stop(); }
