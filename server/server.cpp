#include "server/server.h"
#include "server/edition.h"

#include <unistd.h>

#include <asio.hpp>
#include <csignal>
#include <ctime>
#include <future>
#include <iostream>

#include "server/edition.h"
#include "server/http.h"
#include "server/world.h"

using asio::ip::tcp;

namespace {

constexpr std::size_t maxRequest = 1 << 20;
constexpr std::size_t maxUnsent = 32 << 20;  // for a client that doesn't read

// One client. It lives as long as one of its handlers waits for something.
class Connection : public Peer, public std::enable_shared_from_this<Connection> {
public:
    Connection(World& game, tcp::socket accepted) : game(game), socket(std::move(accepted)) {
        socket.set_option(tcp::no_delay(true));
    }
    ~Connection() override { game.lost(*this); }

    void read() {
        socket.async_read_some(asio::buffer(chunk),
                               [self = shared_from_this()](std::error_code error, std::size_t size) {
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
        write();
    }

private:
    void receive(std::string_view bytes) {
        if (closing) {
            unheard += bytes.size();
            return unheard > maxRequest ? end() : read();
        }
        frames.add(bytes);
        try {
            while (const auto frame = closing ? std::nullopt : frames.next()) game.receive(*this, *frame);
            if (frames.broken()) throw BadMessage("a message is too long");
        } catch (const BadMessage& error) {
            std::cerr << "connection ended: " << error.what() << std::endl;
            close();
        }
        read();
    }

    void write() {
        if (!sending.empty()) return;
        std::error_code ignored;
        if (unsent.empty()) {
            if (closing) socket.shutdown(tcp::socket::shutdown_send, ignored);
            return;
        }
        std::swap(sending, unsent);
        asio::async_write(socket, asio::buffer(sending),
                          [self = shared_from_this()](std::error_code error, std::size_t) {
                              self->sending.clear();
                              error ? self->end() : self->write();
                          });
    }

    void end() {
        closing = true;
        std::error_code ignored;
        socket.close(ignored);
    }

    World& game;
    tcp::socket socket;
    std::array<char, 16 << 10> chunk;
    net::FrameReader frames{maxRequest};
    std::string unsent;  // waits until `sending` is written
    std::string sending;
    bool closing = false;
    std::size_t unheard = 0;
};

std::filesystem::path playersFile(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    return folder / "players.db";
}

}  // namespace

struct Server::Network {
    explicit Network(const Settings& settings)
        : settings(settings),
          edition(settings.root, servedEdition()),
          game({playersFile(settings.data), settings.root / "res" / "data",
                [offset = settings.clock_offset] { return std::time(nullptr) + offset; }, settings.pace, edition.zone,
                0, edition.language}),
          acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), settings.port)),
          http({settings.root, settings.update, acceptor.local_endpoint().port(), settings.http_port,
                settings.data / "services.db", true, [this](const Order& order) { return book(order); },
                edition.language, edition.zone}) {
        signals.async_wait([this](std::error_code error, int) {
            if (!error) io.stop();
        });
        accept();
        tick();
    }

    void accept() {
        accepting = true;
        acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
            accepting = !error;
            if (error) return;  // out of sockets, as a rule: the next tick tries again
            std::make_shared<Connection>(game, std::move(socket))->read();
            accept();
        });
    }

    // On a thread of the HTTP services, while the game has its own. One that is stopping does not answer any more.
    std::optional<Receipt> book(const Order& order) {
        auto receipt = asio::post(
            io, std::packaged_task<std::optional<Receipt>()>([this, order] { return bookOrder(game, order); }));
        if (receipt.wait_for(std::chrono::seconds(5)) != std::future_status::ready) return {};
        return receipt.get();
    }

    void tick() {
        timer.expires_after(std::chrono::seconds(1));
        timer.async_wait([this](std::error_code error) {
            if (error) return;
            if (settings.parent && getppid() != settings.parent) return io.stop();
            if (!accepting) accept();
            game.tick();
            tick();
        });
    }

    const Settings settings;
    const EditionCustoms edition;
    World game;  // outlives the connections, which io holds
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
