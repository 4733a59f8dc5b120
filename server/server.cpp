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
constexpr std::size_t maxUnread = 256 << 10;  // a client with more than this unread gets no answers until it reads
constexpr std::size_t maxUnsent = 4 << 20;    // beyond this, a client is disconnected, even if others sent most of it
constexpr int requestsATurn = 4;              // requests of one client, before the others get their turn
constexpr std::size_t mostConnections = 256;
constexpr auto mostIdle = std::chrono::seconds(20);

// The connection to one client. It exists as long as one of its callbacks is waiting for something.
class Connection : public Peer, public std::enable_shared_from_this<Connection> {
public:
    Connection(World& game, tcp::socket accepted) : game(game), socket(std::move(accepted)) {
        socket.set_option(tcp::no_delay(true));
    }
    ~Connection() override { game.lost(*this); }

    // Whether the client has been here too long without ever sending a request, or was asked to leave and doesn't.
    bool isIdle() const { return (closing || !hasAsked) && Clock::now() - idleSince > mostIdle; }
    // The least important connection ends when there are too many. Players in the game are kept longest, and among
    // equals those who sent something most recently.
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

    // The client still gets what was sent before. Until it hangs up, everything that it sends is ignored.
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
    bool waitsForReader = false;  // the client has to read before it gets further answers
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
            if (error) return;  // usually because there are no sockets left; the next tick tries again
            makeRoom();
            const auto connection = std::make_shared<Connection>(game, std::move(socket));
            connections.push_back(connection);
            connection->read();
            accept();
        });
    }

    // Ends the least important connection if there are too many, so that a new one always gets in.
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

    // Runs `work` on the game's thread. The HTTP services call this on their own threads, and wait for up to five
    // seconds. False if it isn't done by then, as when the server is stopping.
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
