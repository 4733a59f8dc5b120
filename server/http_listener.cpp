#include "server/http_listener.h"

#include <algorithm>
#include <asio.hpp>
#include <atomic>
#include <cctype>
#include <cstdlib>
#include <optional>
#include <thread>

using asio::ip::tcp;

namespace {

constexpr std::size_t longestHead = 16 << 10, longestBody = 1 << 20, piece = 64 << 10;
constexpr std::size_t mostConnections = 256;
constexpr int answering = 4;  // threads
// A game sends its request a frame after it has connected, and its first frame can take seconds.
constexpr auto timeToAsk = std::chrono::seconds(15);
constexpr std::size_t slowestReader = 10'000;  // bytes a second

std::string refusal(const std::string& status) {
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
}

struct Head {
    std::size_t end = 0;  // where the body begins
    std::size_t body = 0;
    const char* refused = nullptr;
};

// Nothing while its end is missing.
std::optional<Head> readHead(const std::string& request) {
    const auto end = request.find("\r\n\r\n");
    if (std::min(end, request.size()) > longestHead) return Head{.refused = "431 Request Header Fields Too Large"};
    if (end == request.npos) return {};
    std::string lines = request.substr(0, end + 2);
    std::ranges::transform(lines, lines.begin(), [](unsigned char letter) { return std::tolower(letter); });
    const auto valueOf = [&](const std::string& name) {
        const auto line = lines.find("\n" + name + ":");
        return line == lines.npos ? nullptr : lines.c_str() + line + name.size() + 2;
    };
    // What is packed may be a thousand times as large as it looks.
    if (valueOf("content-encoding")) return Head{.refused = "415 Unsupported Media Type"};
    if (valueOf("transfer-encoding")) return Head{.refused = "411 Length Required"};
    const char* length = valueOf("content-length");
    const std::size_t body = length ? std::strtoull(length, nullptr, 10) : 0;
    if (body > longestBody) return Head{.refused = "413 Payload Too Large"};
    return Head{.end = end + 4, .body = body};
}

}  // namespace

struct HttpListener::Network {
    struct Connection {
        Connection(Network& network, tcp::socket accepted) : socket(std::move(accepted)), deadline(network.io) {}

        tcp::socket socket;
        asio::steady_timer deadline;
        std::array<char, 16 << 10> chunk;
        std::string request;
        Reply reply;
        std::size_t whole = 0;  // bytes of the request, once its head is there
        bool isRead = false;
        std::atomic<bool> isOver = false;
    };
    using Held = std::shared_ptr<Connection>;

    Network(std::uint16_t port, Answer answer)
        : answer(std::move(answer)), acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), port)) {
        accept();
        thread = std::thread([this] { io.run(); });
    }
    ~Network() {
        io.stop();
        thread.join();
        workers.stop();
        workers.join();
    }

    void accept() {
        acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
            if (error) return acceptLater();  // out of sockets, as a rule
            makeRoom();
            const auto connection = std::make_shared<Connection>(*this, std::move(socket));
            connections.push_back(connection);
            endAfter(connection, timeToAsk);
            read(connection);
            accept();
        });
    }
    void acceptLater() {
        pause.expires_after(std::chrono::seconds(1));
        pause.async_wait([this](std::error_code error) {
            if (!error) accept();
        });
    }

    // The first of those who have not asked yet goes.
    void makeRoom() {
        std::erase_if(connections, [](const auto& connection) { return connection.expired(); });
        if (connections.size() < mostConnections) return;
        auto idle =
            std::ranges::find_if(connections, [](const auto& connection) { return !connection.lock()->isRead; });
        if (idle == connections.end()) idle = connections.begin();
        end(*idle->lock());
        connections.erase(idle);
    }

    static void end(Connection& connection) {
        connection.isOver = true;
        std::error_code ignored;
        connection.socket.close(ignored);
        connection.deadline.cancel();
    }
    static void endAfter(const Held& connection, std::chrono::seconds time) {
        connection->deadline.expires_after(time);
        connection->deadline.async_wait([weak = std::weak_ptr(connection)](std::error_code error) {
            const auto late = weak.lock();
            if (!error && late) end(*late);
        });
    }

    void read(const Held& connection) {
        connection->socket.async_read_some(asio::buffer(connection->chunk),
                                           [this, connection](std::error_code error, std::size_t size) {
                                               if (error) return end(*connection);
                                               connection->request.append(connection->chunk.data(), size);
                                               receive(connection);
                                           });
    }

    void receive(const Held& connection) {
        std::string& request = connection->request;
        if (!connection->whole) {
            const auto head = readHead(request);
            if (!head) return read(connection);
            if (head->refused) {
                connection->reply.bytes = refusal(head->refused);
                return write(connection);
            }
            connection->whole = head->end + head->body;
        }
        if (request.size() < connection->whole) return read(connection);
        request.resize(connection->whole);
        connection->isRead = true;
        connection->deadline.cancel();
        asio::post(workers, [this, connection] {
            if (connection->isOver) return;  // it had to make room: so the queue is no longer than the list
            connection->reply = answer(connection->request);
            asio::post(io, [this, connection] { write(connection); });
        });
    }

    void write(const Held& connection) {
        const Reply& reply = connection->reply;
        endAfter(connection, timeToAsk + std::chrono::seconds((reply.bytes.size() + reply.rest) / slowestReader));
        writeOn(connection);
    }

    void writeOn(const Held& connection) {
        asio::async_write(connection->socket, asio::buffer(connection->reply.bytes),
                          [this, connection](std::error_code error, std::size_t) {
                              if (!error && takeNextPiece(connection->reply)) return writeOn(connection);
                              connection->socket.shutdown(tcp::socket::shutdown_send, error);
                              end(*connection);
                          });
    }

    static bool takeNextPiece(Reply& reply) {
        reply.bytes.resize(std::min<std::uint64_t>(reply.rest, piece));
        reply.rest -= reply.bytes.size();
        return !reply.bytes.empty() && reply.file.read(reply.bytes.data(), std::ssize(reply.bytes));
    }

    const Answer answer;
    std::vector<std::weak_ptr<Connection>> connections;  // the first comer first
    asio::io_context io;
    tcp::acceptor acceptor;
    asio::steady_timer pause{io};
    asio::thread_pool workers{answering};
    std::thread thread;
};

HttpListener::HttpListener(std::uint16_t port, Answer answer)
    : network(std::make_unique<Network>(port, std::move(answer))) {}
HttpListener::~HttpListener() = default;
int HttpListener::port() const { return network->acceptor.local_endpoint().port(); }
